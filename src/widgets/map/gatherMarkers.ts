/**
 * Lets one marker stand for those that it would cover: the first in the list, or one of `hosts`, who stand for
 * others already and are never compared with each other.
 */
export function gatherMarkers<Marker>(
  markers: readonly Marker[],
  covers: (host: Marker, marker: Marker) => boolean,
  hosts: readonly Marker[] = [],
): [Marker, ...Marker[]][] {
  const groups = hosts.map((host): [Marker, ...Marker[]] => [host]);
  const known = new Set(hosts);
  for (const marker of markers) {
    if (known.has(marker)) continue;
    const group = groups.find(([host]) => covers(host, marker));
    if (group) group.push(marker);
    else groups.push([marker]);
  }
  return groups;
}
