import { useState } from 'react';

/**
 * View models answer in a later turn; until then the tap is seen to have worked. When the owner
 * keeps its value, the old one returns.
 */
export function useShownChoice(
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
