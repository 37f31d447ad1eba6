import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import styles from './participatedRecord.module.css';

/** The text of a record, with the reason for a refund. */
export function RecordReasonText({ record }: { record: ParticipatedRecord }) {
  const { content, refundInfo } = record;
  return (
    <p className={styles.reason}>
      {content}
      {refundInfo && `\n理由：${refundInfo.reason || '没有填写理由'}`}
    </p>
  );
}
