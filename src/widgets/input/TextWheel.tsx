import { useCallback } from 'react';
import { WheelColumn } from './WheelColumn';

interface TextWheelProps {
  /** The accessible name. */
  name: string;
  texts: readonly string[];
  /** The index of the selected text. */
  index: number;
  onChange: (index: number) => void;
  rowHeight: number;
}

/** A wheel with a list of texts. */
export function TextWheel({ texts, index, ...rest }: TextWheelProps) {
  const label = useCallback((place: number) => texts[place] ?? '', [texts]);
  return <WheelColumn first={0} last={texts.length - 1} value={index} label={label} {...rest} />;
}
