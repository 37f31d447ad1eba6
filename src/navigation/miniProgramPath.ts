/** Pages of the product's WeChat mini program that the app shares or opens. */
export type MiniProgramPage =
  | 'pages/profile/index'
  | 'pages/profile/index/index'
  | 'pages/profile/other/index'
  | 'packages/details/pages/index/index'
  | 'packages/club/pages/coach/invite/index'
  | 'packages/club/pages/club-stuff-invitation/club-stuff-invitation'
  | 'packages/payment/pages/pay/index';

/** The mini program reads its query as it is written, so this escapes only characters that would end a value. */
export function buildMiniProgramPath(page: MiniProgramPage, query: Record<string, string>): string {
  const pairs = Object.entries(query).map(
    ([key, value]) => `${key}=${value.replace(/[&=#?%]/g, encodeURIComponent)}`,
  );
  return `${page}?${pairs.join('&')}`;
}
