/** Whether a scanned text asks for a log-in: `anything://login?token=...`. */
export function isLoginCode(text: string): boolean {
  // Browsers find the host of a web address only.
  const address = text.trim().replace(/^[a-z][a-z\d+.-]*:\/\//i, 'https://');
  try {
    const { hostname, searchParams } = new URL(address);
    return hostname === 'login' && Boolean(searchParams.get('token'));
  } catch {
    return false;
  }
}
