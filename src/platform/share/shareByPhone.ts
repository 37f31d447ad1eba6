/**
 * Opens the phone's share sheet for a file, with the album and WeChat among the targets. Returns false when the browser
 * has none, or refuses because the tap was too long ago, for instance after a large download.
 */
export async function shareByPhone(file: File): Promise<boolean> {
  if (!navigator.canShare?.({ files: [file] })) return false;
  try {
    await navigator.share({ files: [file] });
    return true;
  } catch (error) {
    // The user has closed the sheet.
    return error instanceof DOMException && error.name === 'AbortError';
  }
}
