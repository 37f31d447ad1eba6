/*
 * Builds a tile archive in memory. Each tile is compressed and given its id, the entries are
 * sorted, and the directory is derived from that order. The header is filled in last, because it
 * holds the lengths and positions of the directory, the metadata and the tile contents that follow
 * it.
 */
import { setImmediate as giveWay } from 'node:timers/promises';
import { gzipSync } from 'node:zlib';
import { zxyToTileId } from 'pmtiles';
import type { Frame } from './ground.ts';

export interface Tile {
  zoom: number;
  column: number;
  row: number;
  content: Uint8Array;
}

interface Entry {
  id: number;
  content: Buffer;
}

const headerLength = 127;
const gzipped = 2;
const vectorTiles = 1;

/**
 * Writes tiles into one file (PMTiles, version 3). It has a single directory, which is enough for about 5,000 tiles.
 */
export async function writeTileFile(
  name: string,
  bounds: Frame,
  tiles: readonly Tile[],
): Promise<Buffer> {
  const entries: Entry[] = [];
  for (const { zoom, column, row, content } of tiles) {
    entries.push({ id: zxyToTileId(zoom, column, row), content: gzipSync(content) });
    // Let the sandbox answer other requests.
    await giveWay();
  }
  // The directory stores ids as steps from the one before, which can't be negative, and contents
  // as lying back to back. So this has to come before both are built.
  entries.sort((one, other) => one.id - other.id);
  const directory = gzipSync(describeEntries(entries));
  const about = gzipSync(JSON.stringify({ name }));
  const content = Buffer.concat(entries.map((entry) => entry.content));

  const header = Buffer.alloc(headerLength);
  header.write('PMTiles\u0003');
  const aboutAt = headerLength + directory.length;
  const contentAt = aboutAt + about.length;
  // Leaf directories are unused: their length is 0 and their position is that of the contents.
  // With the next five numbers, this fills bytes 8 to 95.
  const parts = [headerLength, directory.length, aboutAt, about.length, contentAt, 0];
  // Addressed tiles, entries and contents are equal in number, since equal tiles aren't merged.
  const counts = [tiles.length, tiles.length, tiles.length];
  [...parts, contentAt, content.length, ...counts].forEach((number, index) => {
    header.writeBigUInt64LE(BigInt(number), 8 + 8 * index);
  });
  const isInOrder = 1;
  // There must be at least one tile: the minimum of an empty list is infinite, and `writeUInt8`
  // throws on it.
  const zooms = tiles.map(({ zoom }) => zoom);
  header.set(
    [isInOrder, gzipped, gzipped, vectorTiles, Math.min(...zooms), Math.max(...zooms)],
    96,
  );
  const { west, south, east, north } = bounds;
  writeDegrees(header, 102, [west, south, east, north]);
  header.writeUInt8(Math.min(...zooms), 118);
  writeDegrees(header, 119, [(west + east) / 2, (south + north) / 2]);
  return Buffer.concat([header, directory, about, content]);
}

function writeDegrees(header: Buffer, at: number, degrees: readonly number[]): void {
  degrees.forEach((value, index) => {
    // Degrees are stored in ten-millionths: 120.175 becomes 1,201,750,000, which fits a signed
    // 32-bit number.
    header.writeInt32LE(Math.round(value * 1e7), at + 4 * index);
  });
}

/** The format lists each column in turn: steps between ids, run lengths, content lengths, offsets. */
function describeEntries(entries: readonly Entry[]): Buffer {
  // Ids 5, 6 and 9 become 5, 1 and 3.
  const steps = entries.map(({ id }, index) => id - (entries[index - 1]?.id ?? 0));
  const shares = entries.map(() => 1);
  const lengths = entries.map(({ content }) => content.length);
  // 0 means directly after the entry before. Other offsets are written plus one.
  const beginnings = entries.map((_, index) => (index === 0 ? 1 : 0));
  const numbers = [entries.length, ...steps, ...shares, ...lengths, ...beginnings];
  return Buffer.from(numbers.flatMap(toVarint));
}

function toVarint(number: number): number[] {
  const bytes = [];
  let rest = number;
  // Seven bits per byte, lowest first, with 128 added while more follow: 300 becomes 172, 2.
  // Division also works beyond 32 bits, where a bit shift would cut the number.
  for (; rest >= 128; rest = Math.floor(rest / 128)) bytes.push((rest % 128) + 128);
  return [...bytes, rest];
}
