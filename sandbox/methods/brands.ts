/*
 * Lists a brand's posts and its partners, where a brand is a club looked up by its club id. Both
 * methods call `findClub` before anything else, build the full list from the database, cut one
 * page with `pageOf` and describe the entries of that page. `total` is the length of the full
 * list, so it doesn't shrink with the page.
 */
import { BrandService } from '#/proto/gen/brand_pb';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { isListed } from '../rules/campaigns.ts';
import type { Post } from '../world/campaigns.ts';
import { positionInTime } from './campaignState.ts';
import { describeCard } from './campaigns.ts';
import { findClub } from './clubs.ts';
import { pageOf } from './paging.ts';
import { describePerson } from './profiles.ts';

const { BOSS, PARTNER } = ClubStuffRole;

/** Posts of the brand, and posts of other clubs that use its skin. */
function listPostsOf(brandId: string, { database }: Call): Post[] {
  // One filter with an "or" keeps a post single, even when the brand published it and it also
  // wears one of the brand's skins.
  const skinIds = database.skins.filter(({ clubId }) => clubId === brandId).map(({ id }) => id);
  return database.posts.filter(
    (post) => isListed(post) && (post.clubId === brandId || skinIds.includes(post.skinId)),
  );
}

export const brandMethods = implement(BrandService, {
  listPosts({ clubId, pagination }, call) {
    findClub(clubId, call);
    const posts = listPostsOf(clubId, call);
    const { page, nextCursor } = pageOf(posts, pagination, positionInTime);
    return {
      items: page.map((post) => describeCard(post, call)),
      nextCursor,
      total: posts.length,
    };
  },

  /** The people who organise for a brand, with the clubs that they run themselves. */
  listPartners({ clubId, role, pagination }, call) {
    findClub(clubId, call);
    const { clubStaff, people, posts } = call.database;
    // An unset role is 0 in protobuf and therefore falls back to `PARTNER`.
    const partners = clubStaff.filter(
      (one) => one.clubId === clubId && one.role === (role || PARTNER),
    );
    // The empty position ranks all partners equally, so this callback sets no order among them.
    const { page, nextCursor } = pageOf(partners, pagination, () => []);
    return {
      items: page.flatMap(({ personId }) => {
        const person = people.get(personId);
        // A staff entry without a person is dropped from `items` but still counted in `total`.
        if (!person) return [];
        // Takes the first club where the person is `BOSS`, even if there are several. Without one,
        // `club` is undefined and `postCount` is 0.
        const own = clubStaff.find((one) => one.personId === personId && one.role === BOSS);
        const club = own && findClub(own.clubId, call);
        return {
          user: describePerson(person, call),
          partnerInfo: { name: person.nickname, tags: person.tags },
          club: club && {
            id: club.id,
            name: club.name,
            avatarUrl: call.link(club.logo),
            sign: club.sign,
          },
          postCount: club ? posts.filter((post) => post.clubId === club.id).length : 0,
        };
      }),
      nextCursor,
      total: partners.length,
    };
  },
});
