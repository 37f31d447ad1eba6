/*
 * Draws the actions under a report, both in the list of reports and on the cards over the map, so
 * a change here shows in both places. It keeps no state.
 */
import { MessageCircle } from 'lucide-react';
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import { openReplyIntelligence } from '../routes';
import { ThumbUpButton } from '../shared/ThumbUpButton';
import styles from './reports.module.css';
import { describeComments } from './reportTexts';

interface ReportFootProps {
  routeId: string;
  /**
   * Handed on whole to the thumbs-up button, the comment label and the page of replies.
   */
  item: ListIntelligenceResponse_Item;
}

/** The thumbs-up button of a report, and the button that opens its replies. */
export function ReportFoot({ routeId, item }: ReportFootProps) {
  return (
    <div className={styles.foot}>
      <ThumbUpButton item={item} />
      <button
        type="button"
        className={styles.comments}
        onClick={() => openReplyIntelligence(routeId, item)}
      >
        <MessageCircle size={16} aria-hidden />
        <span>{describeComments(item)}</span>
      </button>
    </div>
  );
}
