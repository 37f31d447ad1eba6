import { writeWholeFile } from './writeWholeFile';

/** A worker that writes one file. Answers with the error, or with an empty text. */
self.addEventListener('message', ({ data: [path, content] }: MessageEvent<[string[], Blob]>) => {
  writeWholeFile(path, content).then(
    () => self.postMessage(''),
    (error) => self.postMessage(String(error)),
  );
});
