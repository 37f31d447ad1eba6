import {
  getDocument,
  type PDFDocumentProxy,
  PDFWorker,
  VerbosityLevel,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
import ReaderWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker';

/** Many Chinese files refer to these character tables without containing them. */
const characterMaps = import.meta.glob<string>(
  '/node_modules/pdfjs-dist/cmaps/{Adobe-GB1-UCS2,GB*,UniGB-*}.bcmap',
  { eager: true, query: '?url', import: 'default' },
);

class CharacterMaps {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const url = characterMaps[`/node_modules/pdfjs-dist/cmaps/${filename}`];
    if (!url) throw new Error(`The app doesn't bring ${filename}`);
    const response = await fetch(url);
    return new Uint8Array(await response.arrayBuffer());
  }
}

/** Parses files in a worker. Their pages can be drawn until `dispose`. */
export class PdfReader {
  private readonly port = new ReaderWorker();
  private readonly failure = new Promise((resolve) => this.port.addEventListener('error', resolve));

  /** Rejects also if the worker wasn't loaded: the library would wait for ever. */
  open(data: ArrayBuffer): Promise<PDFDocumentProxy> {
    const worker = PDFWorker.create({ port: this.port });
    const { promise } = getDocument({
      data,
      worker,
      BinaryDataFactory: CharacterMaps,
      verbosity: VerbosityLevel.ERRORS,
    });
    const failure = this.failure.then(() => {
      throw new Error('no worker for the file');
    });
    return Promise.race([promise, failure]);
  }

  dispose(): void {
    this.port.terminate();
  }
}
