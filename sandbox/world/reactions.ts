import type { FavoriteTargetType } from '#/proto/gen/peltra/campaign_reading_pb';
import type { ReportType } from '#/proto/gen/peltra/profile_pb';

export interface Favorite {
  id: string;
  personId: string;
  targetType: FavoriteTargetType;
  targetId: string;
}

export interface Report {
  id: string;
  personId: string;
  /** The reported person or club. */
  targetUserId: string;
  type: ReportType;
  reason: string;
  /** The kind of reported content, such as "postId" or "chat", and its id if it has one. */
  subject: string;
  subjectId: string;
  createdAt: number;
}
