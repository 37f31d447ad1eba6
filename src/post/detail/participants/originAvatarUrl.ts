const originStyle = 'style/origin';

/** The URL of the original picture, whatever size `url` asks for. */
export function originAvatarUrl(url: string): string {
  if (!url || url.endsWith(originStyle)) return url;
  return `${url.split('?')[0]}?x-oss-process=${originStyle}`;
}
