import { create, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { TeamEventSchema } from '#/proto/gen/team_pb';
import { EventSchema, Type } from '#/proto/gen/together_pb';
import { positionsOf } from '../rules/positions.ts';
import { findTeamOf, topicOfTeam } from '../rules/teams.ts';
import type { WorldDatabase } from '../world/index.ts';
import type { Team } from '../world/teams.ts';
import { toTimestamp } from '../world/time.ts';

type LiveChoice = MessageInitShape<typeof EventSchema>['choice'];
type Pass = (topic: string, payload: Uint8Array) => void;

const passers = new WeakMap<object, Set<Pass>>();

/** Calls `pass` for each live event of the database. Returns a function that stops this. */
export function forwardEvents(database: WorldDatabase, pass: Pass): () => void {
  const known = passers.get(database) ?? new Set();
  passers.set(database, known.add(pass));
  return () => known.delete(pass);
}

function tell(database: WorldDatabase, topic: string, payload: Uint8Array): void {
  for (const pass of passers.get(database) ?? []) pass(topic, payload);
}

const describeEvent = (choice: LiveChoice) => ({ timestamp: toTimestamp(Date.now()), choice });

export const nearbyTopicOf = (personId: string) => `downlink/together/user/${personId}/nearby`;
const activityTopicOf = (workoutId: string) => `downlink/together/activity/${workoutId}/events`;

/** Sends an event to one person. */
export function tellPerson(database: WorldDatabase, personId: string, choice: LiveChoice): void {
  const event = create(EventSchema, describeEvent(choice));
  tell(database, nearbyTopicOf(personId), toBinary(EventSchema, event));
}

/** Sends an event to the person's workout. Does nothing if they are in none. */
export function tellWorkout(database: WorldDatabase, personId: string, choice: LiveChoice): void {
  const workoutId = positionsOf(database).findWorkout(personId);
  if (!workoutId) return;
  const event = create(EventSchema, describeEvent(choice));
  tell(database, activityTopicOf(workoutId), toBinary(EventSchema, event));
}

/** Sends an event about `userId` to all members of the team. */
export function tellTeam(
  database: WorldDatabase,
  team: Team,
  userId: string,
  choice: LiveChoice,
): void {
  const event = create(TeamEventSchema, { teamId: team.id, userId, event: describeEvent(choice) });
  tell(database, topicOfTeam(team), toBinary(TeamEventSchema, event));
}

/** Runs `change`. If the person has left their team by it, tells the other members. */
export function changeTeam<Result>(
  database: WorldDatabase,
  personId: string,
  change: () => Result,
): Result {
  const before = findTeamOf(database, personId);
  const result = change();
  if (before && before.id !== findTeamOf(database, personId)?.id) {
    tellTeam(database, before, personId, {
      case: 'teamMemberUpdated',
      value: { userProfile: { id: personId }, type: Type.LEAVE },
    });
  }
  return result;
}
