/*
 * Opens a sheet with one wheel per entry of `wheels` and answers with the chosen indexes.
 * `WheelPickerSheet` keeps one index per wheel in `chosen`, and each turn replaces the index at
 * its place. Nothing reaches the caller until the confirm button hands the whole array to
 * `answer`.
 */
import { useState } from 'react';
import { AppButton } from '../controls/AppButton';
import { useAnswer } from '../dialog/useAnswer';
import { TextWheel } from '../input/TextWheel';
import { Wheels } from '../input/Wheels';
import { pushSheet } from './Sheet';
import styles from './sheet.module.css';
import { ValueSheet } from './ValueSheet';

/**
 * `name` is also the React key of the wheel, so the names within one sheet must differ.
 */
interface PickerWheel {
  /** What is chosen, for those who can't see it. */
  name: string;
  texts: readonly string[];
  /** Of the text chosen at first: the first one, unless told otherwise. */
  index?: number;
}

const rowHeight = 48;

/** Answers the index of the chosen text of each wheel, in their order. */
export function showWheelPickerSheet(
  title: string,
  wheels: readonly PickerWheel[],
  { confirmText = '确定' } = {},
): Promise<number[] | undefined> {
  return pushSheet<number[]>(
    <WheelPickerSheet title={title} wheels={wheels} confirmText={confirmText} />,
  );
}

interface WheelPickerSheetProps {
  title: string;
  wheels: readonly PickerWheel[];
  confirmText: string;
}

function WheelPickerSheet({ title, wheels, confirmText }: WheelPickerSheetProps) {
  // Read only on the first render: later changes to `wheels` don't reset the choice.
  const [chosen, setChosen] = useState(() => wheels.map(({ index = 0 }) => index));
  const answer = useAnswer<number[]>();
  // `with` copies the array, so React sees a new value: turning place 1 to 5 makes [0, 5] of [0,
  // 2]. Starting from `before` keeps the turns of other wheels.
  const turn = (place: number, index: number) => setChosen((before) => before.with(place, index));
  return (
    <ValueSheet
      title={title}
      next={
        <AppButton kind="primary" onClick={() => answer(chosen)}>
          {confirmText}
        </AppButton>
      }
    >
      <div className={styles.wheels}>
        <Wheels rowHeight={rowHeight}>
          {wheels.map(({ name, texts }, place) => (
            <TextWheel
              key={name}
              name={name}
              texts={texts}
              index={chosen[place] ?? 0}
              rowHeight={rowHeight}
              onChange={(index) => turn(place, index)}
            />
          ))}
        </Wheels>
      </div>
    </ValueSheet>
  );
}
