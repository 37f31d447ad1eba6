/*
 * Shows text fields, text areas and date wheels that can really be used. The widgets are
 * controlled, so each small component here holds the value in state and writes changes back; the
 * examples pass only the options.
 */
import { useState } from 'react';
import { DateTimeWheels } from '#/widgets/input/DateTimeWheels';
import { TextArea } from '#/widgets/input/TextArea';
import { TextField } from '#/widgets/input/TextField';

function Line(props: { placeholder: string; canClear?: boolean; maxLength?: number }) {
  const [text, setText] = useState('');
  // The props are spread last and would win over `value` and `onChange`, but their type has
  // neither.
  return <TextField value={text} onChange={setText} {...props} />;
}

function Lines(props: { placeholder: string; maxLength?: number; hasCounter?: boolean }) {
  const [text, setText] = useState('');
  return <TextArea value={text} onChange={setText} {...props} />;
}

function Birthday() {
  // Months count from zero, so this is 29 February, a day that only leap years have.
  const [date, setDate] = useState(new Date(1996, 1, 29));
  return (
    <div style={{ height: 200 }}>
      <DateTimeWheels mode="date" value={date} onChange={setDate} max={new Date()} />
    </div>
  );
}

export const examples = {
  'TextField, with at most 10 characters': <Line placeholder="给俱乐部起个名字" maxLength={10} />,
  'TextField, to be cleared': <Line placeholder="搜俱乐部、活动名称" canClear />,
  TextArea: <Lines placeholder="描述一下活动的亮点、活动内容、推荐的人群、贴心提示等" />,
  'TextArea, with a counter': <Lines placeholder="介绍一下自己" maxLength={40} hasCounter />,
  DateTimeWheels: <Birthday />,
};
