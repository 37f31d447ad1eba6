import { useEveryAppearance } from '#/navigation/pageHooks';
import { isEmptyTrackPoint } from '#/platform/location/trackPoint';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import type { TogetherLiveSession } from '#/together/live/shared/TogetherLiveSession';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { PeopleOnMap } from '#/widgets/map/people/PeopleOnMap';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import { describePersonOnWay, listStrangers } from '../peopleOnWay';
import { RouteTeamController } from '../RouteTeamController';

/** Shows the user's team, and strangers near them during a workout. Must be a child of the map. */
export function PeopleLayer({ live }: { live: TogetherLiveSession }) {
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
  const team = usePageViewModel(() => new RouteTeamController(live, ownId));
  // The user may have accepted an invitation on another page.
  useEveryAppearance(team.loadCurrentTeam);
  const isOnRoute = useValue(usedRoute) !== undefined;
  const isOngoing = useValue(live.workout.status) === 'ongoing';
  const nearbyUsers = useValue(live.nearbyUsers);
  const point = useValue(live.workout.position);
  const ownPosition = isEmptyTrackPoint(point) ? undefined : point;

  const mates = (isOnRoute ? team.mates : []).map((mate) => {
    const person = describePersonOnWay(mate.profile, mate, ownPosition);
    // The phone may be out of coverage, and then the speed isn't true any more.
    const speed = mate.quietMinutes > 0 ? `${mate.quietMinutes}分钟前` : person.speed;
    return { ...person, speed, isMate: true };
  });
  const strangers =
    isOngoing && nearbyUsers && ownPosition ? listStrangers(nearbyUsers, ownId, ownPosition) : [];
  const mateIds = new Set(mates.map(({ id }) => id));
  const people = [...mates, ...strangers.filter(({ id }) => !mateIds.has(id))];
  return <PeopleOnMap people={people} ownPosition={ownPosition} />;
}
