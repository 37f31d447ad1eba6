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
  /** The person or the club that somebody complains about. */
  targetUserId: string;
  type: ReportType;
  reason: string;
  /** What it is about, such as "postId" or "chat", and its id where it has one. */
  subject: string;
  subjectId: string;
  createdAt: number;
}
