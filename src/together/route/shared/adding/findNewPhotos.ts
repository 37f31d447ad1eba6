import { routeClient } from '#/data/clients';

const maxListed = 100;

/** Those that the route's album doesn't have yet: after a lost answer a photo may be there all the same. */
export async function findNewPhotos(
  routeId: string,
  objectIds: readonly string[],
): Promise<string[]> {
  if (objectIds.length === 0) return [];
  const pagination = { limit: maxListed };
  const { items } = await routeClient().callListMedia({ routeId, pagination });
  const known = new Set(items.map(({ media }) => media?.id));
  return objectIds.filter((objectId) => !known.has(objectId));
}
