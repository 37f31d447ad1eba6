import { loadTogetherConfig } from '#/together/pet/shared/togetherConfig';

let intervalSeconds = 60;

/** Seconds between two reports of the user's workout to the team. The backend may change it. */
export async function loadSummaryInterval(): Promise<number> {
  const { activitySummaryUpdateInterval: told } = await loadTogetherConfig();
  const seconds = Number(told?.seconds ?? 0n);
  if (seconds > 0) intervalSeconds = seconds;
  return intervalSeconds;
}
