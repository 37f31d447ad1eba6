import { type ComponentProps, useId } from 'react';
import { TextField } from '../input/TextField';
import { RowTitle } from './FormRow';
import styles from './formRow.module.css';

interface FormFieldRowProps extends Omit<ComponentProps<typeof TextField>, 'title' | 'className'> {
  title: string;
  hasError?: boolean;
}

/** A form row with a text field. A tap on the title focuses the field. */
export function FormFieldRow({ title, hasError, ...field }: FormFieldRowProps) {
  const id = useId();
  return (
    <label className={styles.row} htmlFor={id}>
      <RowTitle hasError={hasError}>{title}</RowTitle>
      <TextField id={id} className={styles.field} aria-invalid={hasError} {...field} />
    </label>
  );
}
