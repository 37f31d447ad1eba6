import { type ComponentProps, useId } from 'react';
import { TextField } from '../input/TextField';
import { RowTitle } from './FormRow';
import styles from './formRow.module.css';

interface FormFieldRowProps extends Omit<ComponentProps<typeof TextField>, 'title' | 'className'> {
  title: string;
  hasError?: boolean;
}

/** A line of a form that is typed into; a tap on its title leads into the field too. */
export function FormFieldRow({ title, hasError, ...field }: FormFieldRowProps) {
  const id = useId();
  return (
    <label className={styles.row} htmlFor={id}>
      <RowTitle hasError={hasError}>{title}</RowTitle>
      <TextField id={id} className={styles.field} aria-invalid={hasError} {...field} />
    </label>
  );
}
