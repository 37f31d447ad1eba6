/*
 * Runs a short chat in which the user applies to a club. A tap on the prompt opens a text sheet,
 * whose save step sends the reason through `applyToClub`, and only a success stores it in
 * `sentReason`. That one value drives the rest: once it is set, the prompt gives way to the user's
 * answer and the club's reply, the page scrolls to that reply, and the footer offers the way to
 * the club.
 */
import { PencilLine } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { navigation } from '#/navigation/navigator';
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { Avatar } from '#/widgets/people/Avatar';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { type ApplyToJoinArgs, clubHomeRoute, openClubHomePage } from '../routes';
import styles from './applyToJoin.module.css';
import { applyToClub } from './membership';
import { OrganiserAvatar } from './OrganiserAvatar';

/**
 * Has to agree with the upper bound in the sheet's hint, which is written out there as 1-40.
 */
const maxReasonLength = 40;

/** The application form, in the style of a chat with the club. */
export default function ApplyToJoinPage({
  args: { clubID, clubLogo },
}: PageProps<ApplyToJoinArgs>) {
  const profile = getService(UserProfileStore).getCurrentUserProfile();
  // Empty means not sent yet. An empty reason stored here would therefore look like no application
  // at all.
  const [sentReason, setSentReason] = useState('');
  const close = useClosePage();
  // Null until a reason was sent, because the element around the club's reply is rendered only
  // then.
  const answer = useRef<HTMLDivElement>(null);

  // An effect runs after the render that adds the reply, so the element exists by then. On the
  // first run the reason is empty and nothing scrolls.
  useEffect(() => {
    if (sentReason) answer.current?.scrollIntoView({ block: 'end' });
  }, [sentReason]);

  const askReason = () =>
    showTextInputSheet('加入俱乐部理由', {
      hint: '添加加入俱乐部的理由（1-40字）',
      saveText: '发送',
      maxLength: maxReasonLength,
      isLong: true,
      // The sheet gets the same result that decides here. After false, `sentReason` stays empty
      // and the prompt remains for another attempt.
      save: async (reason) => {
        const isSent = await applyToClub(clubID, reason);
        if (isSent) setSentReason(reason);
        return isSent;
      },
    });

  /** Closes the page if the club's page is beneath it. Otherwise opens that page. */
  function goToClub() {
    // Counts from the end, where this page is: with home, club and form open, -2 is the club. It
    // is undefined if this page is the only one.
    const beneath = navigation.getPages().at(-2);
    // The route alone isn't enough, since the page beneath may show another club. Closing would
    // then lead to the wrong one.
    const isFromClub =
      beneath?.route === clubHomeRoute && beneath.state.query.get('clubID') === clubID;
    return isFromClub ? close() : openClubHomePage(clubID, { replace: true });
  }

  return (
    <Page
      className={styles.page}
      footer={sentReason && <PillButton onClick={goToClub}>GET!去俱乐部看看</PillButton>}
    >
      <div className={styles.chat} role="log" aria-label="加入俱乐部">
        <ClubBubble
          logo={clubLogo}
          text={`Hi~${profile?.nickname ?? ''}!, \n你来啦，来个小互动吧！😄`}
        />
        <ClubBubble logo={clubLogo} text="找到组织啦，眼光真不错～🤩请问你想加入俱乐部的理由是？" />
        {sentReason ? (
          <>
            <div className={styles.own}>
              <p className={styles.bubble}>{sentReason}</p>
              <Avatar url={profile?.avatarUrl} size={40} />
            </div>
            <div ref={answer}>
              <ClubBubble logo={clubLogo} text="收到！耐心等待答复哦～先去俱乐部看看活动吧～" />
            </div>
          </>
        ) : (
          <div className={styles.own}>
            <button type="button" className={styles.ask} onClick={askReason}>
              点此填写理由...
              <PencilLine size={16} aria-hidden />
            </button>
            <Avatar url={profile?.avatarUrl} size={40} />
          </div>
        )}
      </div>
    </Page>
  );
}

function ClubBubble({ logo, text }: { logo: string; text: string }) {
  return (
    <div className={styles.club}>
      <OrganiserAvatar url={logo} size={40} />
      <p className={styles.bubble}>{text}</p>
    </div>
  );
}
