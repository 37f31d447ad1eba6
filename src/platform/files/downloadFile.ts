const downloadStartTimeoutMs = 60_000;

/** Saves the file in the phone's downloads. */
export function downloadFile(file: File): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), downloadStartTimeoutMs);
}
