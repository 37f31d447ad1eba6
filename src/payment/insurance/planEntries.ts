/** A tab of the insurance plan. */
export type PlanEntry =
  | { title: string; type: 'image'; url: string }
  | { title: string; type: 'text' | 'link'; content: string };

/**
 * Reads the insurer's list of clauses. URLs may be relative to the list. Skips entries that the app can't show, and
 * URLs that aren't http or https.
 */
export function readPlanEntries(list: unknown, listUrl: string): PlanEntry[] {
  if (!Array.isArray(list)) throw new TypeError('the clauses are no list');
  return list.flatMap((entry: Record<string, unknown> | null): PlanEntry[] => {
    const { title, type, url, content } = entry ?? {};
    if (typeof title !== 'string') return [];
    if (type === 'text' && typeof content === 'string') return [{ title, type, content }];
    const address = readWebUrl(type === 'image' ? url : content, listUrl);
    if (!address) return [];
    if (type === 'image') return [{ title, type, url: address }];
    return type === 'link' ? [{ title, type, content: address }] : [];
  });
}

function readWebUrl(text: unknown, base: string): string | undefined {
  if (typeof text !== 'string') return undefined;
  try {
    const { protocol, href } = new URL(text, base);
    return /^https?:$/.test(protocol) ? href : undefined;
  } catch {
    return undefined;
  }
}
