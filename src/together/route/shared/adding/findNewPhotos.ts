import { routeClient } from '#/data/clients';

const maxListed = 100;

/** Returns the photos that aren't in the route's album yet. After a lost answer, some may be there. */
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
