import { writeWholeFile } from './writeWholeFile';

/** Writes one file for a page that can't, and answers with the error or with an empty text. */
self.addEventListener('message', ({ data: [path, content] }: MessageEvent<[string[], Blob]>) => {
  writeWholeFile(path, content).then(
    () => self.postMessage(''),
    (error) => self.postMessage(String(error)),
  );
});
