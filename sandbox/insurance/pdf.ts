/** Positions are in points from the upper left corner of an A4 page. */
export interface PdfText {
  text: string;
  x: number;
  y: number;
  size?: number;
}

const pageWidth = 595;
const pageHeight = 842;

/** The first objects of each file. They refer to each other by number. */
const frame = (pageIds: readonly number[]) => [
  '<</Type/Catalog/Pages 2 0 R>>',
  `<</Type/Pages/Kids[${pageIds.map((id) => `${id} 0 R`).join(' ')}]/Count ${pageIds.length}>>`,
  // The Chinese font isn't embedded, as in most insurers' files: PDF readers have one.
  '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[4 0 R]>>',
  '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 4>>/FontDescriptor 5 0 R/DW 1000/W[1 95 500]>>',
  '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
];

/**
 * Writes one page for each list of texts. A page takes two objects, its dictionary and then its
 * content: two pages get the numbers 6 and 8, with contents 7 and 9.
 */
export function writePdf(pages: readonly (readonly PdfText[])[]): Buffer {
  const firstPageId = frame([]).length + 1;
  const pageIds = pages.map((_, index) => firstPageId + index * 2);
  const objects = [
    ...frame(pageIds),
    ...pages.flatMap((texts, index) => {
      // Texts are written as hex digits, so the whole file is ASCII. That is why string lengths
      // can serve as byte lengths, here and for the offsets below.
      const content = texts.map(drawText).join('\n');
      return [
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 ${pageWidth} ${pageHeight}]/Resources<</Font<</F 3 0 R>>>>/Contents ${firstPageId + index * 2 + 1} 0 R>>`,
        `<</Length ${content.length}>>stream\n${content}\nendstream`,
      ];
    }),
  ];

  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    // Taken before the object is appended, because the table needs the offset at which the object
    // begins.
    const place = file.length;
    file += `${index + 1} 0 obj${object}endobj\n`;
    // A table entry must be exactly 20 bytes long, including the space before the line break.
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  // Counts the free entry 0 as well: nine objects give a size of 10.
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`;
  return Buffer.from(
    `${file}${table}trailer<</Size ${size}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF\n`,
  );
}

function drawText({ text, x, y, size = 11 }: PdfText): string {
  // The font's encoding expects two bytes per character, high byte first, and Node writes the low
  // byte first. "元" (U+5143) becomes 5143.
  const code = Buffer.from(text, 'utf16le').swap16().toString('hex');
  // PDF measures from the lower edge, so y = 100 is written as 742.
  return `BT/F ${size} Tf ${x} ${pageHeight - y} Td<${code}>Tj ET`;
}
