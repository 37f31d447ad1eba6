/*
 * Lets a user reach a club's organiser by chat, phone or WeChat. The contact is loaded first
 * behind a loading toast, then a sheet lists the ways that are available. Copying the WeChat id
 * leads on to a dialog that tells the user what to do next.
 */
import { openChatWithConversationId, toC2cConversationId } from '#/chat/routes';
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { rememberPlace } from '#/navigation/place';
import { dialNumber } from '#/platform/phone/dialNumber';
import type { GetClubContactResponse } from '#/proto/gen/peltra/club_pb';
import { offerActions } from '#/widgets/sheet/actionSheet';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { ContactCopiedDialog } from './ContactCopiedDialog';

interface ContactTarget {
  clubId: string;
  /** The organiser's id in the chat. */
  imId: string;
  name: string;
}

/** Cached contacts, used only without a network: organisers change and remove their numbers. */
const lastContacts = new Map<string, GetClubContactResponse>();

/** Lists the ways to contact the organiser. */
export async function showClubContactSheet({ clubId, imId, name }: ContactTarget): Promise<void> {
  // Taken before the request, so that the check after it can tell whether the user has gone
  // elsewhere. Without it the sheet could open over another page.
  const isHere = rememberPlace();
  // Without a contact both values become empty and their entries vanish, but the chat entry stays,
  // since it needs only `imId`.
  const { cellphone = '', weixinId = '' } = (await loadClubContact(clubId)) ?? {};
  if (!isHere()) return;
  await offerActions([
    {
      label: '在线联系',
      run: () => openChatWithConversationId(toC2cConversationId(imId), name),
    },
    ...(cellphone ? [{ label: '拨打电话', run: () => callPhone(cellphone) }] : []),
    ...(weixinId ? [{ label: '添加微信', run: () => copyWeixinId(weixinId) }] : []),
  ]);
}

/** Shows a toast if there is no contact. */
async function loadClubContact(clubId: string): Promise<GetClubContactResponse | undefined> {
  showLoadingToast({ message: '联系方式获取中...' });
  const { data, message } = await wrapAsViewState(peltraClient().callGetClubContact({ clubId }));
  hideLoadingToast();
  // A new answer replaces the cached one even if its numbers are empty, so a removed number leaves
  // the sheet. Without data, the last answer for this club is used and no toast appears.
  if (data) lastContacts.set(clubId, data);
  const contact = lastContacts.get(clubId);
  if (!contact) showTextToast(message ?? '暂时无法获取主理人联系方式');
  return contact;
}

function callPhone(cellphone: string): void {
  // A false result from `dialNumber` means that no call was started, and the user gets a toast
  // instead.
  if (!dialNumber(cellphone)) showTextToast('主理人还没留下联系方式');
}

async function copyWeixinId(weixinId: string): Promise<void> {
  try {
    // The browser may refuse access to the clipboard. The dialog says that the id was copied, so
    // it must open only after this succeeds.
    await navigator.clipboard.writeText(weixinId);
  } catch {
    showTextToast('没有复制成功');
    return;
  }
  await navigation.pushOverlay(<ContactCopiedDialog text={weixinId} />, {
    barrier: 'var(--color-barrier)',
  });
}
