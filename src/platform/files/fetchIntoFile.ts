/** A connection that is only slow goes on; one that is dead must not keep people waiting. */
const longestSilenceMs = 60_000;

/**
 * Writes what lies at the address into the file, which gets all of it or nothing. The file is made when
 * there is something to write. Answers the status of the answer.
 */
export async function fetchIntoFile(
  address: string,
  makeFile: () => Promise<FileSystemFileHandle>,
  signal?: AbortSignal,
): Promise<number> {
  const silence = new AbortController();
  const limits = signal ? AbortSignal.any([signal, silence.signal]) : silence.signal;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const awaitMore = () => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(new Error(`silence: ${address}`)), longestSilenceMs);
  };
  const watched = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, controller) {
      awaitMore();
      controller.enqueue(chunk);
    },
  });
  awaitMore();
  try {
    const answer = await fetch(address, { signal: limits });
    if (!answer.ok || !answer.body) return answer.status;
    const file = await (await makeFile()).createWritable();
    await answer.body.pipeThrough(watched).pipeTo(file, { signal: limits });
    return answer.status;
  } finally {
    clearTimeout(timer);
  }
}
