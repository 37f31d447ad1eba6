import type { Team } from '#/proto/gen/team_pb';
import { ValueNotifier } from '#/services/notifier';

/** The team that the person walks with, as the backend has said last. */
export const currentTeam = new ValueNotifier<Team | undefined>(undefined);
