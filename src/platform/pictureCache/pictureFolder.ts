export async function openPictureFolder(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle('pictures', { create: true });
}

/** Ignores errors: another tab may have removed it already. */
export async function removePicture(
  folder: FileSystemDirectoryHandle,
  address: string,
): Promise<void> {
  await folder.removeEntry(encodeURIComponent(address)).catch((error) => {
    console.debug('not removed:', address, error);
  });
}
