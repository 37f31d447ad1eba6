/*
 * Shows price tags, participant rows and two report sheets filled with made-up data. The exported
 * object maps a caption to the element shown under it. Participants are built as protobuf messages
 * by a small factory, while the sheets open only when a button is pressed, both for the same
 * target.
 */
import { create } from '@bufbuild/protobuf';
import { PriceTag } from '#/post/detail/PriceTag';
import { type Participant, ParticipantRow } from '#/post/detail/participants/ParticipantRow';
import { showReportSheet, showShareReportSheet } from '#/profile/shared/report/reportSheets';
import { ListCampaignDetailsResponse_Detail_ParticipateInfoSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';
import { pictures } from './samples';

/**
 * The nickname doubles as the id, so two participants with the same nickname would also share an
 * id.
 */
function createParticipant(nickname: string, ticketNumber: number, sign = ''): Participant {
  const user = create(UserBaseProfileSchema, {
    id: nickname,
    nickname,
    sign,
    gender: GenderOfPeltra.GENDER_FEMALE,
    avatarUrl: pictures.face,
  });
  const info = create(ListCampaignDetailsResponse_Detail_ParticipateInfoSchema, { ticketNumber });
  // Object.assign adds user to the created message and returns that same object, so the row gets
  // one value that carries both the ticket number and the person.
  return Object.assign(info, { user });
}

const target = { userId: 'somebody' };

/**
 * Only 1250 gets a real range, 1250 to 3000; the other prices, 0 included, have min equal to max.
 * Each min is also the React key, so the list must hold no duplicates.
 */
export const examples = {
  'PriceTag, from one digit to four': (
    <div className={styles.row}>
      {[0, 1250, 9900, 12_800, 128_050].map((min) => (
        <PriceTag key={min} range={{ min, max: min === 1250 ? 3000 : min }} />
      ))}
    </div>
  ),
  ParticipantRow: (
    <div>
      <ParticipantRow participant={createParticipant('山里的小满', 1)} />
      <ParticipantRow
        participant={createParticipant(
          '名字特别特别长的一位徒步爱好者',
          3,
          '走过四季，走过山川，走过每一条没有名字的小路',
        )}
        isInsured
        isCheckedIn
      />
    </div>
  ),
  'showShareReportSheet and showReportSheet': (
    <div className={styles.row}>
      <PillButton
        size="small"
        onClick={() => showShareReportSheet(target, () => showTextToast('分享'))}
      >
        分享或举报
      </PillButton>
      <PillButton size="small" onClick={() => showReportSheet(target)}>
        举报
      </PillButton>
    </div>
  ),
};
