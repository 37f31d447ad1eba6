import { readFen } from '#/widgets/format/price';
import type { CampaignGroup } from '../shared/campaignQueries';

/** In fen. */
export interface CampaignPriceRange {
  min: number;
  max: number;
}

/** The range over all groups; undefined without groups. */
export function readPriceRange(groups: readonly CampaignGroup[]): CampaignPriceRange | undefined {
  if (groups.length === 0) return undefined;
  const prices = groups.map(({ campaignInfo }) => readFen(campaignInfo.price));
  return { min: Math.min(...prices), max: Math.max(...prices) };
}
