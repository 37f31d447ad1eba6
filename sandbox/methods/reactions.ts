/*
 * Checks what a request points at, then stores one record in the sandbox database: a favourite, or
 * a report about a person or club. The checks come before the put, so one that throws leaves
 * nothing stored.
 */
import { randomUUID } from 'node:crypto';
import { FavoriteTargetType } from '#/proto/gen/peltra/campaign_reading_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ApiError } from '../call.ts';
import { implement } from '../rpc.ts';
import { findRoute } from '../rules/routes.ts';
import { findCampaign, findPost } from './campaignState.ts';

export const reactionMethods = implement(PeltraService, {
  createFavorite(request, call) {
    // A non-empty postId is enough to make this a post favourite, whatever type was sent: ROUTE
    // with postId 'p1' is stored as POST.
    const isOfPost = request.targetType === FavoriteTargetType.POST || request.postId !== '';
    const targetType = isOfPost ? FavoriteTargetType.POST : request.targetType;
    const targetId = request.targetId || request.postId;
    if (isOfPost) findPost(targetId, call);
    if (targetType === FavoriteTargetType.CAMPAIGN) findCampaign(targetId, call);
    if (targetType === FavoriteTargetType.ROUTE) findRoute(call.database, targetId);
    const personId = call.person.id;
    // Person, type and target make up the key, so marking the same target twice yields the same
    // id, not a second one.
    const id = `${personId}-${targetType}-${targetId}`;
    call.database.favorites.put({ id, personId, targetType, targetId });
    return {};
  },

  createReport({ type, content, targetUserId, choice }, call) {
    const { database, person } = call;
    if (!content.trim()) throw new ApiError(400, 'REASON_MISSING', '请选择举报原因');
    // The target may be a person or a club, so the 404 needs both lookups to fail.
    if (!database.people.get(targetUserId) && !database.clubs.get(targetUserId)) {
      throw new ApiError(404, 'USER_NOT_FOUND', '没有找到这个用户');
    }
    if (targetUserId === person.id) throw new ApiError(400, 'OWN_ACCOUNT', '不能举报自己');
    if (choice.case === 'postId') findPost(choice.value, call);
    database.reports.put({
      id: randomUUID(),
      personId: person.id,
      targetUserId,
      type,
      reason: content,
      subject: choice.case ?? '',
      subjectId: typeof choice.value === 'string' ? choice.value : '',
      createdAt: Date.now(),
    });
    return {};
  },
});
