import type { Team } from '#/proto/gen/team_pb';
import { ValueNotifier } from '#/services/notifier';

/** The user's team, as the backend last answered. Undefined without a team. */
export const currentTeam = new ValueNotifier<Team | undefined>(undefined);
