import { FileSource, PMTiles } from 'pmtiles';
import { fetchIntoFile } from '../files/fetchIntoFile';
import type { Coordinates } from '../location/geoPoint';
import { askMapHost, getMapUrl, toMapPosition } from './mapHost';

export interface MapCity {
  cityCode: string;
  cityName: string;
}

/** A city whose map is downloaded. */
export interface KeptCity extends MapCity {
  /** In bytes. */
  size: number;
}

interface KeptFile extends KeptCity {
  fileName: string;
  tiles: PMTiles;
}

const suffix = '.pmtiles';
/** Held by all tabs that download a map. */
const downloadLock = 'city-maps';
/** The open files of all downloaded maps. Undefined until they are read, and after each change. */
let kept: Promise<KeptFile[]> | undefined;
const downloads = new Map<string, Promise<void>>();

const openFolder = async () =>
  (await navigator.storage.getDirectory()).getDirectoryHandle('city-maps', { create: true });

/** Returns the city of a position, or the nationwide map outside of all cities. */
export function findMapCity(position: Coordinates): Promise<MapCity> {
  const [longitude, latitude] = toMapPosition(position).map(String) as [string, string];
  return askMapHost('city', { longitude, latitude });
}

/** Sorted by the code of the city. */
export async function listKeptCities(): Promise<KeptCity[]> {
  return (await readFolder()).map(({ cityCode, cityName, size }) => ({ cityCode, cityName, size }));
}

/**
 * Downloads the map of a city, unless it is stored already. Calls during a download share it. After a failure, nothing
 * is stored.
 */
export function keepCity(city: MapCity): Promise<void> {
  const { cityCode } = city;
  const running = downloads.get(cityCode);
  if (running) return running;
  const download = loadCity(city).finally(() => downloads.delete(cityCode));
  downloads.set(cityCode, download);
  return download;
}

export async function removeKeptCity(cityCode: string): Promise<void> {
  const file = (await readFolder()).find((one) => one.cityCode === cityCode);
  if (!file) return;
  kept = undefined;
  await (await openFolder()).removeEntry(file.fileName);
}

export async function removeAllKeptCities(): Promise<void> {
  const folder = await openFolder();
  const fileNames: string[] = [];
  for await (const fileName of folder.keys()) fileNames.push(fileName);
  kept = undefined;
  await Promise.all(fileNames.map((fileName) => folder.removeEntry(fileName)));
}

export async function readKeptTile(
  zoom: number,
  column: number,
  row: number,
): Promise<ArrayBuffer | undefined> {
  for (const { fileName, tiles } of await readFolder()) {
    try {
      const tile = await tiles.getZxy(zoom, column, row);
      if (tile) return tile.data;
    } catch (error) {
      // Another tab has deleted the map. The next tile reads the folder again.
      console.debug('kept map not readable:', fileName, error);
      kept = undefined;
    }
  }
  return undefined;
}

async function loadCity({ cityCode, cityName }: MapCity): Promise<void> {
  if ((await readFolder()).some((one) => one.cityCode === cityCode)) return;
  await navigator.locks.request(downloadLock, { mode: 'shared' }, async () => {
    const folder = await openFolder();
    const fileName = `${cityCode} ${cityName}${suffix}`;
    const address = `${getMapUrl()}cities/${cityCode}${suffix}`;
    const makeFile = () => folder.getFileHandle(fileName, { create: true });
    try {
      const status = await fetchIntoFile(address, makeFile);
      if (status !== 200) throw new Error(`no map of ${cityCode}: ${status}`);
    } catch (error) {
      await folder.removeEntry(fileName).catch(() => {}); // the file may not exist
      throw error;
    }
  });
  kept = undefined;
}

function readFolder(): Promise<KeptFile[]> {
  // Async, since pages on plain http have neither locks nor files.
  const read = async () => navigator.locks.request(downloadLock, { ifAvailable: true }, openFiles);
  kept ??= read().catch((error) => {
    console.debug('no kept maps:', error);
    kept = undefined;
    return [];
  });
  return kept;
}

/** With the lock, nobody is downloading: then it also deletes what a closed app has left of a download. */
async function openFiles(lock: Lock | null): Promise<KeptFile[]> {
  const folder = await openFolder();
  const files: KeptFile[] = [];
  for await (const [fileName, entry] of folder.entries()) {
    // Until the end of a download, the file is empty, and Chromium keeps the content in `….pmtiles.crswap`.
    const isMap = entry.kind === 'file' && fileName.endsWith(suffix);
    const file = isMap ? await (entry as FileSystemFileHandle).getFile() : undefined;
    if (!file?.size) {
      if (lock) await folder.removeEntry(fileName).catch(() => {}); // the next start tries again
      continue;
    }
    const [cityCode = '', cityName = ''] = fileName.slice(0, -suffix.length).split(' ');
    files.push({
      fileName,
      cityCode,
      cityName,
      size: file.size,
      tiles: new PMTiles(new FileSource(file)),
    });
  }
  return files.sort((one, other) => one.cityCode.localeCompare(other.cityCode));
}
