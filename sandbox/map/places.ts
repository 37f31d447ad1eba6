/*
 * Answers place searches and lookups from one list in memory, made of known places, landmarks and
 * the places that blocks around each settlement carry. The list is built by whichever of the two
 * is called first and then shared. Results are the objects of that list, not copies, so a caller
 * that changes one changes later answers too.
 */
import type { PlaceAnswer } from './answers.ts';
import { drawBlock } from './blocks.ts';
import { describePosition, distanceBetween, type Position } from './ground.ts';
import { knownPlaces, settlements } from './settlements.ts';
import { locate } from './streetGrid.ts';

const answerLength = 20;

/** Sights of the city, which people search for first. The map has no streets drawn for them. */
const landmarks: readonly [name: string, address: string, latitude: number, longitude: number][] = [
  ['断桥残雪', '杭州市西湖区北山街', 30.2586, 120.1513],
  ['白堤', '杭州市西湖区孤山路', 30.256, 120.146],
  ['苏堤', '杭州市西湖区苏堤', 30.243, 120.1375],
  ['曲院风荷', '杭州市西湖区北山街89号', 30.2505, 120.133],
  ['花港观鱼', '杭州市西湖区杨公堤5号', 30.2325, 120.1405],
  ['太子湾公园', '杭州市西湖区南山路5-1号', 30.2285, 120.144],
  ['雷峰塔', '杭州市西湖区南山路15号', 30.2315, 120.1488],
  ['柳浪闻莺', '杭州市上城区南山路87号', 30.24, 120.157],
  ['湖滨步行街', '杭州市上城区湖滨路', 30.253, 120.1625],
  ['龙翔桥地铁站', '杭州市上城区延安路', 30.256, 120.1645],
  ['武林广场', '杭州市拱墅区体育场路', 30.272, 120.164],
  ['吴山广场', '杭州市上城区延安路1号', 30.241, 120.168],
  ['河坊街', '杭州市上城区河坊街', 30.2395, 120.1705],
  ['灵隐寺', '杭州市西湖区法云弄1号', 30.242, 120.101],
  ['保俶塔', '杭州市西湖区宝石山', 30.2625, 120.148],
  ['六和塔', '杭州市西湖区之江路16号', 30.199, 120.133],
  ['西溪湿地', '杭州市西湖区天目山路518号', 30.271, 120.064],
  ['拱宸桥', '杭州市拱墅区桥弄街', 30.321, 120.137],
  ['杭州站', '杭州市上城区环城东路1号', 30.244, 120.183],
  ['杭州东站', '杭州市上城区全福桥路2号', 30.291, 120.213],
];

let known: readonly PlaceAnswer[] | undefined;

/** Nearest first, at any distance. */
export function searchPlaces(at: Position, keyword: string): PlaceAnswer[] {
  known ??= listPlaces();
  // A blank keyword becomes one empty word, which every text includes, so the nearest 20 of all
  // places are returned.
  const words = keyword.trim().toLowerCase().split(/\s+/);
  return known
    .filter(({ name, address }) => {
      const text = `${name} ${address}`.toLowerCase();
      // Each word may match in the name or the address, in any order.
      return words.every((word) => text.includes(word));
    })
    .map((place) => ({ place, far: distanceBetween(at, [place.longitude, place.latitude]) }))
    .sort((one, other) => one.far - other.far)
    .slice(0, answerLength)
    .map(({ place }) => place);
}

export function findPlace(id: string): PlaceAnswer | undefined {
  known ??= listPlaces();
  return known.find(({ uid }) => uid === id);
}

function listPlaces(): PlaceAnswer[] {
  const places = new Map<string, PlaceAnswer>();
  knownPlaces.forEach(({ name, address, latitude, longitude }, index) => {
    // The id depends on the place's position in `knownPlaces`, so reordering that list changes
    // ids.
    const uid = `known-${index}`;
    places.set(uid, { uid, name, address, latitude, longitude });
  });
  for (const [name, address, latitude, longitude] of landmarks) {
    // The name serves as the id, so it must be unique among the landmarks: a second one would
    // replace the first.
    places.set(name, { uid: name, name, address, latitude, longitude });
  }
  for (const { at, reach } of settlements) {
    const [column, row] = locate(at).map(Math.round) as [number, number];
    // A row of the grid is 0.002 degrees high, so this is the radius in rows plus one spare. A
    // village with a reach of 0.011 gives 6 + 1 = 7 steps, so 15 by 15 blocks are tried.
    const steps = Math.ceil(reach / 0.002) + 1;
    for (let north = -steps; north <= steps; north++) {
      for (let east = -steps; east <= steps; east++) {
        const place = drawBlock(column + east, row + north)?.place;
        // Settlements can overlap and reach the same block twice; the first entry with an id
        // stays.
        if (!place || places.has(place.uid)) continue;
        const { uid, name, address } = place;
        places.set(uid, { uid, name, address, ...describePosition(place.at) });
      }
    }
  }
  return [...places.values()];
}
