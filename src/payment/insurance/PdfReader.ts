import {
  getDocument,
  type PDFDocumentProxy,
  PDFWorker,
  VerbosityLevel,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
import ReaderWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker';

/** Many a Chinese file names its characters by these tables, and doesn't bring them. */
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

/** Reads files beside the page. Their pages can be drawn until it is disposed. */
export class PdfReader {
  private readonly port = new ReaderWorker();

  open(data: ArrayBuffer): Promise<PDFDocumentProxy> {
    const worker = PDFWorker.create({ port: this.port });
    return getDocument({
      data,
      worker,
      BinaryDataFactory: CharacterMaps,
      verbosity: VerbosityLevel.ERRORS,
    }).promise;
  }

  dispose(): void {
    this.port.terminate();
  }
}
