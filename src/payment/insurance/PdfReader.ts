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
