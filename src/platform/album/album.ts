import { downloadFile } from '../files/downloadFile';
import { getLocalFile } from '../media/localFiles';
import { shareByPhone } from '../share/shareByPhone';

/** Asks the user for another tap. Resolves with false if they refuse. */
export type AskForTap = () => Promise<boolean>;

/**
 * Saves a file to the phone's album by a download. On iPhones downloads don't reach the album, so the share sheet opens
 * instead, which can save. It tells the user how that ended, so the result is false: show no toast. Safari opens it only
 * just after a tap: if the file takes time, pass `askForTap`.
 */
async function saveToAlbum(file: File, askForTap?: AskForTap): Promise<boolean> {
  if (!isDownloadKeptFromAlbum()) {
    downloadFile(file);
    return true;
  }
  if (askForTap && !navigator.userActivation.isActive && !(await askForTap())) return false;
  if (!(await shareByPhone(file))) downloadFile(file);
  return false;
}

export function saveImageToGallery(image: Blob, askForTap?: AskForTap): Promise<boolean> {
  const { type } = image;
  const file = new File([image], nameFile(`Peltra-${Date.now()}`, type), { type });
  return saveToAlbum(file, askForTap);
}

export function saveLocalFileToAlbum(uri: string): Promise<boolean> {
  return saveToAlbum(getLocalFile(uri));
}

/** Rejects when the file can't be fetched. */
export async function saveRemoteFileToAlbum(url: string, askForTap: AskForTap): Promise<boolean> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`the file answered ${response.status}`);
  const content = await response.blob();
  const { type } = content;
  return saveToAlbum(new File([content], nameFile(url, type), { type }), askForTap);
}

/** The last part of the URL, with a file extension for the type. */
export function nameFile(address: string, type: string): string {
  const path = address.replace(/[?#].*/, '');
  const name = path.slice(path.lastIndexOf('/') + 1) || 'Peltra';
  if (/\.\w{2,5}$/.test(name)) return name;
  const [kind = ''] = type.slice(type.indexOf('/') + 1).split(/[+;]/);
  return kind ? `${name}.${kind}` : name;
}

function isDownloadKeptFromAlbum(): boolean {
  const isTablet = navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1;
  return isTablet || /iPhone|iPad|iPod/.test(navigator.userAgent);
}
