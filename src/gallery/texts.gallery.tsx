/*
 * Shows the text widgets and the formatting functions with samples chosen around their edge cases.
 * Widgets are rendered directly, while functions that return strings go through Table, which pairs
 * each input with its result. All date samples are measured from one moment, taken when the module
 * loads.
 */
import { create } from '@bufbuild/protobuf';
import { Fragment } from 'react';
import { RecordReasonText } from '#/post/shared/records/RecordReasonText';
import { ParticipatedRecordSchema } from '#/proto/gen/peltra/participant_pb';
import {
  DateDisplayFormat,
  formatDateWithPattern,
  formatRelativeTime,
} from '#/widgets/format/dateTime';
import { toChineseNumeral } from '#/widgets/format/numbers';
import { CountBadge } from '#/widgets/text/CountBadge';
import { EmojiText } from '#/widgets/text/EmojiText';
import { ExpandableText } from '#/widgets/text/ExpandableText';
import { OutlinedText } from '#/widgets/text/OutlinedText';
import styles from './gallery.module.css';

/**
 * Shared by hoursAgo and the formatters, so the difference between the two times is exact; reading
 * the clock twice would add a few milliseconds.
 */
const now = new Date();
/**
 * An hour has 3,600,000 ms, so 48 gives a time 172,800,000 ms before now.
 */
const hoursAgo = (hours: number) => new Date(now.getTime() - hours * 3_600_000);

/**
 * The first text of each pair is also the React key, so it must be unique within a table.
 */
function Table({ rows }: { rows: [string, string][] }) {
  return (
    <dl className={styles.table}>
      {rows.map(([name, text]) => (
        <Fragment key={name}>
          <dt>{name}</dt>
          <dd>{text}</dd>
        </Fragment>
      ))}
    </dl>
  );
}

/**
 * The part both records have in common, so that they differ in refundInfo alone. The record
 * without a reason still has a refundInfo, just with nothing set in it.
 */
const refund = { content: '小满申请退还 2 张「龙井茶山日出徒步」的票' };

/**
 * Texts with line breaks stand in braces because \n is an escape in a JavaScript string but not in
 * a plain JSX attribute. The badge counts 99 and 100 differ by one digit, and 100 appears in both
 * overflow styles. The ages of 24 * 40 and 24 * 400 hours are 40 and 400 days, the last being more
 * than a year.
 */
export const examples = {
  'ExpandableText: long, short, in lines': (
    <>
      <ExpandableText text="我们是一群热爱山野的人，每个周末都在城市周边徒步、骑行、露营。不比速度，只比谁笑得多。欢迎所有愿意走出家门的朋友加入，一起看日出，一起吃泡面🏔" />
      <ExpandableText text="刚好两行就能说完的介绍，不需要展开。" />
      <ExpandableText text={'集合：周六 07:00\n地点：龙井村口\n装备：登山杖、雨衣'} />
    </>
  ),
  OutlinedText: <OutlinedText text="欢迎加入山野俱乐部" />,
  'EmojiText: one line, large emoji': (
    <EmojiText text="周末去爬山⛰️带上狗子🐶一家人👨‍👩‍👧一起出发🚗看日出☀️看云海☁️看星星⭐" />
  ),
  'EmojiText: whole': (
    <EmojiText
      isWhole
      text={'周末去爬山⛰️带上狗子🐶\n一家人👨‍👩‍👧一起出发🚗看日出☀️看云海☁️看星星⭐'}
    />
  ),
  CountBadge: (
    <div className={styles.row}>
      <CountBadge count={1} overflow="dots" />
      <CountBadge count={99} overflow="dots" />
      <CountBadge count={100} overflow="dots" />
      <CountBadge count={100} overflow="numberPlus" />
      <CountBadge count={0} overflow="dots" text="新" />
    </div>
  ),
  'RecordReasonText: with a reason, without one': (
    <>
      <RecordReasonText
        record={create(ParticipatedRecordSchema, { ...refund, refundInfo: { reason: '临时加班' } })}
      />
      <RecordReasonText record={create(ParticipatedRecordSchema, { ...refund, refundInfo: {} })} />
    </>
  ),
  'formatDateWithPattern, in every DateDisplayFormat': (
    <Table
      rows={Object.entries(DateDisplayFormat).map(([name, format]) => [
        name,
        formatDateWithPattern(now, format),
      ])}
    />
  ),
  'formatRelativeTime: when a message came': (
    <Table
      rows={[0, 24, 48, 24 * 40, 24 * 400].map((hours) => [
        `${hours} hours ago`,
        formatRelativeTime(hoursAgo(hours), now),
      ])}
    />
  ),
  toChineseNumeral: (
    <Table rows={[3, 12, 1010].map((value) => [String(value), toChineseNumeral(value)])} />
  ),
};
