import { ApiError } from '../call.ts';

/** One page of a list. The cursor is the place of the next item; empty after the last page. */
export function pageOf<T>(
  items: readonly T[],
  pagination: { cursor: string; limit: number } | undefined,
): { page: T[]; nextCursor: string } {
  const start = Number(pagination?.cursor ?? 0);
  if (!Number.isInteger(start) || start < 0) {
    throw new ApiError(400, 'BAD_CURSOR', '列表位置无效，请刷新重试');
  }
  const end = start + Math.min(Math.max(pagination?.limit || 20, 1), 100);
  return { page: items.slice(start, end), nextCursor: end < items.length ? String(end) : '' };
}
