/** The extension with its dot: the given one, else the one in the address, else ".txt". */
export function fileExtensionOf(address: string, extension?: string): string {
  if (extension) return extension.startsWith('.') ? extension : `.${extension}`;

  const { pathname } = new URL(address, 'file:///');
  const fileName = pathname.slice(pathname.lastIndexOf('/') + 1);
  const dot = fileName.lastIndexOf('.');
  return dot < 0 ? '.txt' : fileName.slice(dot);
}
