const chunkSize = 4 * 1024 * 1024;

/** The MD5 digest in Base64. Reads the file in chunks: a video may not fit into memory. */
export async function readMd5(file: Blob): Promise<string> {
  const { md5 } = await import('@noble/hashes/legacy.js');
  const hash = md5.create();
  for (let start = 0; start < file.size; start += chunkSize) {
    const chunk = await file.slice(start, start + chunkSize).arrayBuffer();
    hash.update(new Uint8Array(chunk));
  }
  return btoa(String.fromCharCode(...hash.digest()));
}
