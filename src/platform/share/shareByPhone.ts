/**
 * Hands a file to the phone's own share sheet, where the album and WeChat are among the choices. False
 * where the browser has none, or won't open it because the tap was too long ago: after a large
 * download, for instance.
 */
export async function shareByPhone(file: File): Promise<boolean> {
  if (!navigator.canShare?.({ files: [file] })) return false;
  try {
    await navigator.share({ files: [file] });
    return true;
  } catch (error) {
    // The person has seen the sheet and closed it.
    return error instanceof DOMException && error.name === 'AbortError';
  }
}
