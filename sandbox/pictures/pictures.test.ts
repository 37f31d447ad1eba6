/*
 * Draws pictures in memory, without a server, and inspects the SVG text. The first test takes the
 * pictures named by the posts of a freshly created world, the second the pet pictures of each
 * species. Both search for NaN, undefined and Infinity, which a failed calculation leaves behind
 * in a template string.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { createWorld } from '../world/index.ts';
import { species } from '../world/petSpecies.ts';
import { drawPicture } from './index.ts';
import { petPictures } from './pets/index.ts';

test('every campaign shows at least three different motifs, all of which can be drawn', async () => {
  for (const { id, pictures } of createWorld(Date.now()).posts) {
    // A path such as "/pictures/walk/AB.svg" splits into "", "pictures", "walk" and "AB.svg";
    // dropping the first two leaves the kind and the file.
    const files = pictures.map(({ path }) => path.split('/').slice(2));
    expect(new Set(files.map(([, file]) => file?.split('-')[0])).size, id).toBeGreaterThan(2);
    for (const [kind = '', file = ''] of files) {
      const picture = await drawPicture(kind, file.replace('.webp', '.svg'), 0);
      expect(picture?.body, file).toMatch(/^<svg/);
      expect(picture?.body, file).not.toMatch(/NaN|undefined|Infinity/);
    }
  }
});

test.each(species.map(({ key }) => key))('%s has all the pictures of a pet', async (key) => {
  for (const name of petPictures) {
    const picture = await drawPicture('pet', `${key}-${name}.svg`, 0);
    expect(picture?.body, name).not.toMatch(/NaN|undefined|Infinity/);
    // Refuses what a browser would refuse as well, such as an attribute without a space before it.
    const { width } = await sharp(Buffer.from(`${picture?.body}`)).metadata();
    expect(width, name).toBeGreaterThan(90);
  }
});
