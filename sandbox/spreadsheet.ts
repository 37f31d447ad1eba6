/*
 * Builds an Excel workbook in memory from rows of strings. Rows and cells become XML text, which
 * goes into a fixed set of package parts that refer to each other by path and relationship id. The
 * parts are then packed as a ZIP: each gets a local header and its content, and a directory at the
 * end repeats the headers with their offsets.
 */
import { crc32 } from 'node:zlib';

const main = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
const documentRelations = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
const packageRelations = 'http://schemas.openxmlformats.org/package/2006/relationships';
const contentTypes = 'http://schemas.openxmlformats.org/package/2006/content-types';
const sheetType = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/** Writes an .xlsx file with one sheet. All cells are text, so that no answer becomes a formula. */
export const writeSpreadsheet = (rows: readonly (readonly string[])[]): Uint8Array =>
  zip({
    '[Content_Types].xml': `<Types xmlns="${contentTypes}"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="${sheetType}.sheet.main+xml"/><Override PartName="/xl/sheet.xml" ContentType="${sheetType}.worksheet+xml"/></Types>`,
    '_rels/.rels': `<Relationships xmlns="${packageRelations}"><Relationship Id="book" Type="${documentRelations}/officeDocument" Target="xl/workbook.xml"/></Relationships>`,
    'xl/workbook.xml': `<workbook xmlns="${main}" xmlns:r="${documentRelations}"><sheets><sheet name="用户信息" sheetId="1" r:id="sheet"/></sheets></workbook>`,
    'xl/_rels/workbook.xml.rels': `<Relationships xmlns="${packageRelations}"><Relationship Id="sheet" Type="${documentRelations}/worksheet" Target="sheet.xml"/></Relationships>`,
    'xl/sheet.xml': `<worksheet xmlns="${main}"><sheetFormatPr defaultColWidth="24" defaultRowHeight="15"/><sheetData>${rows.map(writeRow).join('')}</sheetData></worksheet>`,
  });

/**
 * A cell carries no reference such as B2, so its column follows from its place in the row. An
 * empty string still writes a cell, which keeps the later columns aligned.
 */
const writeRow = (cells: readonly string[]) =>
  `<row>${cells.map((text) => `<c t="inlineStr"><is><t xml:space="preserve">${escapeXml(text)}</t></is></c>`).join('')}</row>`;

/** XML can't contain control characters. */
const escapeXml = (text: string) =>
  text.replace(/(?![\t\n\r])\p{Cc}/gu, '').replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** Makes a ZIP file without compression. */
function zip(files: Record<string, string>): Uint8Array {
  const parts: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const [name, text] of Object.entries(files)) {
    // Sizes and checksum below are taken from these UTF-8 bytes, not from the string: one Chinese
    // character counts as 3.
    const content = Buffer.from(`<?xml version="1.0" encoding="UTF-8"?>${text}`);
    const path = Buffer.from(name);
    // Version, flags, method, time, date (1 January 1980), then the fields that both headers have.
    const facts = Buffer.alloc(26);
    facts.writeUInt16LE(20, 0);
    // A ZIP date holds the day in bits 0 to 4, the month in bits 5 to 8 and the years since 1980
    // above: 1 << 5 | 1 = 0x21.
    facts.writeUInt16LE(0x21, 8);
    facts.writeUInt32LE(crc32(content), 10);
    // Compressed and real size are equal, because the method field stays 0 (stored).
    facts.writeUInt32LE(content.length, 14);
    facts.writeUInt32LE(content.length, 18);
    facts.writeUInt16LE(path.length, 22);
    const header = Buffer.concat([Buffer.from('PK\x03\x04'), facts, path]);
    const place = Buffer.alloc(14);
    // Where the local header of this file starts. It must be written before `offset` grows below.
    place.writeUInt32LE(offset, 10);
    directory.push(Buffer.from('PK\x01\x02\x14\x00'), facts, place, path);
    parts.push(header, content);
    offset += header.length + content.length;
  }
  const list = Buffer.concat(directory);
  const count = Object.keys(files).length;
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06');
  end.writeUInt16LE(count, 8);
  end.writeUInt16LE(count, 10);
  end.writeUInt32LE(list.length, 12);
  // After the loop, `offset` is the length of all parts, which is where the directory starts.
  end.writeUInt32LE(offset, 16);
  return Buffer.concat([...parts, list, end]);
}
