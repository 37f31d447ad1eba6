/*
 * Shows a sheet from which the user can send a team invitation to a friend by WeChat. The button
 * calls `shareTeamInvitation`, which has the backend create an invitation for the team. The token
 * from the answer goes into a web address, and WeChat gets this as a page to share, with the name,
 * description and picture of the route from `args`.
 */
import { MessageCircle } from 'lucide-react';
import { useId } from 'react';
import { teamClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { rememberPlace } from '#/navigation/place';
import type { PageProps } from '#/navigation/routeDef';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { Sheet } from '#/widgets/sheet/Sheet';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { sendWeChatRequest } from '#/widgets/wechat/weChat';
import type { TeamInviteRouteArgs } from '../routes';
import styles from './teamInvitePage.module.css';

/** Asks a friend to walk along with the team. */
export default function TeamInvitePage({ args }: PageProps<TeamInviteRouteArgs>) {
  const titleId = useId();
  // The sheet has no result to give back, hence `never`: cancelling just closes it.
  const close = useAnswer<never>();
  return (
    <Sheet titleId={titleId}>
      <div className={styles.sheet}>
        <h2 id={titleId}>发送给好友</h2>
        <p>当朋友通过分享进入队伍后，我们会通过互联网为你和你的队员们提供位置共享服务。</p>
        <IconLabelButton
          className={styles.way}
          icon={
            <span className={styles.icon}>
              <MessageCircle aria-hidden />
            </span>
          }
          label="微信"
          onClick={() => shareTeamInvitation(args)}
        />
        <button type="button" className={styles.cancel} onClick={() => close()}>
          取消
        </button>
      </div>
    </Sheet>
  );
}

async function shareTeamInvitation(args: TeamInviteRouteArgs): Promise<void> {
  // Must come before the request, to remember the page from which the user asked.
  const isHere = rememberPlace();
  const request = teamClient().callCreateInvitation({ teamId: args.teamId });
  await awaitViewStateWithToast(wrapAsViewState(request), async ({ invitationToken }) => {
    // The answer may take a while. Without this check, WeChat would open over whatever the user
    // has turned to since.
    if (!isHere()) return;
    const { nickname = '' } = getService(UserProfileStore).getCurrentUserProfile() ?? {};
    // A token may contain characters such as `+` or `&`, which would change its meaning inside a
    // query unless they are encoded.
    const path = `/route-team-invitation?token=${encodeURIComponent(invitationToken)}`;
    await sendWeChatRequest({
      type: 'shareWebPage',
      url: getService(AppShellService).addressOf(path),
      title: `${nickname}邀请你一起走${args.routeName}`,
      description: args.routeDescription,
      thumbnail: args.routeCover,
    });
  });
}
