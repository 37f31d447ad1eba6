/*
 * Checks that the page data arrives while the person's clubs are still loading, and that ended
 * groups are left out. The queries are mocked, so no request is sent.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it, vi } from 'vitest';
import { CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import {
  GetCampaignResponseSchema,
  ListCampaignDetailsResponseSchema,
} from '#/proto/gen/peltra/campaign_reading_pb';
import { registerService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { getCampaign, listCampaignDetails } from '../shared/campaignQueries';
import { loadPostDetailData } from './postDetailData';

// Vitest replaces the functions of this module with mocks, which need a result before the loader
// runs.
vi.mock('../shared/campaignQueries');

it("lists the ongoing groups without waiting for the person's clubs", async () => {
  // This promise never settles. If the loader awaited it, the test would time out.
  const refreshStaffClubs = () => new Promise(() => {});
  registerService(UserStateService, { refreshStaffClubs } as unknown as UserStateService);
  vi.mocked(getCampaign).mockResolvedValue(
    create(GetCampaignResponseSchema, { campaign: {}, post: {} }),
  );
  // Two groups that differ in status: only the ongoing one, '半程', may remain.
  const details = [
    { groupName: '全程', campaignInfo: { status: CampaignStatus.ENDED } },
    { groupName: '半程', campaignInfo: { status: CampaignStatus.ONGOING } },
  ];
  vi.mocked(listCampaignDetails).mockResolvedValue(
    create(ListCampaignDetailsResponseSchema, { details }),
  );

  const { groups } = await loadPostDetailData({ postId: 'p' });
  expect(groups.map(({ groupName }) => groupName)).toEqual(['半程']);
});
