/**
 * Merges markers that would cover each other. Each group begins with the marker that is shown. `hosts` are shown in any
 * case and never merged with each other.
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
