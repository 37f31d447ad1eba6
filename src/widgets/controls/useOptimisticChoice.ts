import { useState } from 'react';

/** Shows a switch's new state at once. Returns to `checked` in the next task, when the owner has answered. */
export function useOptimisticChoice(
  checked: boolean,
  onChange: (checked: boolean) => void,
): [isShownChecked: boolean, choose: (isChecked: boolean) => void] {
  const [choice, setChoice] = useState<boolean>();
  return [
    choice ?? checked,
    (isChecked) => {
      setChoice(isChecked);
      onChange(isChecked);
      setTimeout(() => setChoice(undefined));
    },
  ];
}
