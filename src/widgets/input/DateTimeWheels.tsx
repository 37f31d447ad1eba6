/*
 * Turns the columns that `buildDateColumns` makes for the current `value` into wheels. Each
 * `turnTo` is bound to that `value`, so the parent must pass every reported date back, or the next
 * turn starts from the old date.
 */
import { buildDateColumns, type DateTimePickerMode } from './dateColumns';
import { WheelColumn } from './WheelColumn';
import { Wheels } from './Wheels';

interface DateTimeWheelsProps {
  mode: DateTimePickerMode;
  value: Date;
  /** Called for every row that a wheel passes. */
  onChange: (value: Date) => void;
  min?: Date;
  max?: Date;
  rowHeight?: number;
}

export function DateTimeWheels({
  mode,
  value,
  onChange,
  min,
  max,
  rowHeight = 40,
}: DateTimeWheelsProps) {
  return (
    <Wheels rowHeight={rowHeight}>
      {buildDateColumns(mode, value, { min, max }).map(({ turnTo, ...column }) => (
        <WheelColumn
          key={column.name}
          {...column}
          rowHeight={rowHeight}
          onChange={(turned) => onChange(turnTo(turned))}
        />
      ))}
    </Wheels>
  );
}
