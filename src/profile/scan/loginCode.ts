/** Whether a scanned text is a log-in code: `anything://login?token=...`. */
export function isLoginCode(text: string): boolean {
  // `URL` parses the host only for known schemes.
  const address = text.trim().replace(/^[a-z][a-z\d+.-]*:\/\//i, 'https://');
  try {
    const { hostname, searchParams } = new URL(address);
    return hostname === 'login' && Boolean(searchParams.get('token'));
  } catch {
    return false;
  }
}
