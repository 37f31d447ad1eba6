/*
 * Checks that the professional template is set only if the visit to the shop ends with
 * 'professional'. The two club modules are mocked and the three services are small stubs, while
 * the gate logic itself is the real one.
 */
import { expect, it, vi } from 'vitest';
import { openCreatePostPaywall } from '#/club/routes';
import { loadClubEdition } from '#/club/shared/clubEdition';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { AppShellService } from '#/services/appShell';
import { registerService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import type { EditorViewModel } from '../EditorViewModel';
import { chooseProfessionalTemplate } from './passGate';

vi.mock('#/club/routes');
vi.mock('#/club/shared/clubEdition');

// Has no saleFreeUserId, so the check can't take its shortcut to 'open'.
registerService(AppShellService, {} as AppShellService);
registerService(UserProfileStore, { getCurrentUserProfile: () => undefined } as never);
// Differs from the 'club' used below, so loadEdition goes straight to loadClubEdition and needs no
// subscription status from this stub.
registerService(UserStateService, { currentClubId: 'another' } as UserStateService);

it.each([
  ['professional', 1],
  [undefined, 0],
])(
  'opens the professional template after a visit to the shop that ends with %s',
  async (bought, times) => {
    const edition = { isOnSale: true, isProfessional: false, isBoss: true };
    vi.mocked(loadClubEdition).mockResolvedValue(edition);
    vi.mocked(openCreatePostPaywall).mockResolvedValue(bought);
    const setTemplateKind = vi.fn();
    const state = { clubStatus: ClubStatus.ACTIVE };
    await chooseProfessionalTemplate({
      clubId: 'club',
      state,
      setTemplateKind,
    } as unknown as EditorViewModel);
    expect(setTemplateKind).toHaveBeenCalledTimes(times);
  },
);
