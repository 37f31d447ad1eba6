/** The extension with its dot: the one asked for, else that of the file's address, else ".txt". */
export function fileExtensionOf(address: string, extension?: string): string {
  if (extension) return extension.startsWith('.') ? extension : `.${extension}`;

  const { pathname } = new URL(address, 'file:///');
  const fileName = pathname.slice(pathname.lastIndexOf('/') + 1);
  const dot = fileName.lastIndexOf('.');
  return dot < 0 ? '.txt' : fileName.slice(dot);
}
