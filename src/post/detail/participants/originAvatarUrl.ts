const originStyle = 'style/origin';

/** The picture as it was uploaded, whichever size the backend named. */
export function originAvatarUrl(url: string): string {
  if (!url || url.endsWith(originStyle)) return url;
  return `${url.split('?')[0]}?x-oss-process=${originStyle}`;
}
