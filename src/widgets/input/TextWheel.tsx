import { useCallback } from 'react';
import { WheelColumn } from './WheelColumn';

interface TextWheelProps {
  /** What is chosen, for those who can't see it. */
  name: string;
  texts: readonly string[];
  /** Of the chosen text. */
  index: number;
  onChange: (index: number) => void;
  rowHeight: number;
}

/** A wheel of the caller's own texts. */
export function TextWheel({ texts, index, ...rest }: TextWheelProps) {
  const label = useCallback((place: number) => texts[place] ?? '', [texts]);
  return <WheelColumn first={0} last={texts.length - 1} value={index} label={label} {...rest} />;
}
