/*
 * Holds the fixed catalogue of pet species and of the elements they belong to. The two lists are
 * joined by the enum value: the element of a species leads to the entry with its name and color.
 * Other modules find a species by its key when they plan pets, but store just its numeric id.
 */
import { Element } from '#/proto/gen/pet_pb';

export interface Species {
  /**
   * Stored in each pet as speciesId, so it must stay the same once pets exist. It must not be 0,
   * which stands for a chest in a spot visit and is also what a pet gets when its species key is
   * unknown.
   */
  id: number;
  /** The name of its pictures. */
  key: string;
  name: string;
  /**
   * Lowercase, without tones or spaces: 苔角鹿 becomes taijiaolu.
   */
  namePinyin: string;
  /**
   * Needs an entry in the elements list below, which has one for each element that the species
   * use.
   */
  element: Element;
  /** From 1 to 3. */
  rarity: number;
  origin: string;
  /**
   * Food types as in petItems.ts, such as apple. They are plain strings, so the compiler doesn't
   * notice a misspelled one. The sandbox relies on these lists: 陈屿 carries just a watermelon,
   * which none of his three species (boulder, mudmole and teapuff) likes. Adding it to one of them
   * would spoil that case.
   */
  favoriteFoods: readonly string[];
  story: string;
  biography: string;
}

/**
 * The collector's pets are picked from this list with a fixed seed, so adding, removing or moving
 * a species can change them. The keys are also used in the pet plans of pets.ts, where a renamed
 * one would no longer be found and the pet would get species 0.
 */
export const species: readonly Species[] = [
  {
    id: 1,
    key: 'mossdeer',
    name: '苔角鹿',
    namePinyin: 'taijiaolu',
    element: Element.FOREST,
    rarity: 2,
    origin: '天目山',
    favoriteFoods: ['apple', 'strawberry'],
    story: '它的角上长着一层软软的青苔。下雨的时候它站着不动，好让小鸟在角上躲雨。',
    biography:
      '它出生在天目山一棵倒下的老柳杉旁，第一口喝到的是树叶上的露水。它走路很轻，松鼠常把它当成一丛会移动的灌木。山里每一条路它都记得，却总要停下来等走得慢的人。累了就摸摸它角上的青苔，凉凉的，像刚下过雨。',
  },
  {
    id: 2,
    key: 'kitefox',
    name: '纸鸢狐',
    namePinyin: 'zhiyuanhu',
    element: Element.WIND,
    rarity: 3,
    origin: '宝石山',
    favoriteFoods: ['orange', 'banana'],
    story: '有风的傍晚，它从保俶塔边轻轻一跳，尾巴一展，就成了一只风筝。',
    biography:
      '从前有个孩子的纸鸢断了线，落进宝石山的石缝里，第二年春天，那里多了一只小狐狸。它不爱走台阶，喜欢踩着风下山。风停的时候它会有点慌，要紧紧跟着你才安心。它的尾巴上还系着半截红线，说是等那个孩子来认。',
  },
  {
    id: 3,
    key: 'teapuff',
    name: '茶团团',
    namePinyin: 'chatuantuan',
    element: Element.GRASS,
    rarity: 1,
    origin: '龙井村',
    favoriteFoods: ['apple', 'orange'],
    story: '采茶的竹篓里多出来的一团，毛茸茸的，还带着清明前的香气。',
    biography:
      '它把自己团成一颗茶芽，在龙井村的茶垄里睡了一整个冬天。醒来第一件事是找太阳，第二件事是找吃的。它胆子小，听见快门声会缩成一个球，过一会儿又探出两只耳朵。跟它散步要慢一些，每经过一丛茶树，它都要打个招呼。',
  },
  {
    id: 4,
    key: 'persimmon',
    name: '柿火蜥',
    namePinyin: 'shihuoxi',
    element: Element.FIRE,
    rarity: 2,
    origin: '西溪湿地',
    favoriteFoods: ['watermelon', 'orange'],
    story: '西溪的柿子红了，最亮的那一颗忽然睁开眼睛，打了个带火星的喷嚏。',
    biography:
      '整个夏天它都趴在柿树上晒太阳，把热气一点点存进尾巴里。到了秋天，湿地起雾，它就举着尾巴给晚归的小船照路。它性子急，跑起来总冲在最前面，回头发现你没跟上，又气鼓鼓地跑回来。天冷的时候抱着它，比热水袋还管用。',
  },
  {
    id: 5,
    key: 'lotusotter',
    name: '荷叶獭',
    namePinyin: 'heyeta',
    element: Element.WATER,
    rarity: 1,
    origin: '曲院风荷',
    favoriteFoods: ['watermelon', 'strawberry'],
    story: '整个夏天它都顶着一片荷叶。它说那是伞，其实是它的小船。',
    biography:
      '它住在曲院风荷的水边，门口摆着一排捡来的莲子。它常常仰面躺在水上打盹，醒来发现自己漂到了苏堤，也不着急。谁在湖边叹气，它就悄悄递上一颗莲子。下雨天它最忙，要把荷叶借给每一只没带伞的小鸭子。',
  },
  {
    id: 6,
    key: 'boulder',
    name: '岩宝熊',
    namePinyin: 'yanbaoxiong',
    element: Element.MOUNTAIN,
    rarity: 2,
    origin: '莫干山',
    favoriteFoods: ['banana', 'apple'],
    story: '莫干山的石头里，有一块会打呼噜。',
    biography:
      '它背上的石头不是壳，是这些年舍不得丢的宝贝。它走得慢，再陡的坡也一步一步上得去。到了山顶，它会挑一颗最好看的小石子，送给一起上来的人。要是你也收到过，说明它早就把你当成自己人了。',
  },
  {
    id: 7,
    key: 'mudmole',
    name: '泥豆鼹',
    namePinyin: 'nidouyan',
    element: Element.EARTH,
    rarity: 1,
    origin: '良渚',
    favoriteFoods: ['strawberry', 'banana'],
    story: '它在良渚的稻田边挖洞，挖到小陶片，就整整齐齐摆成一排。',
    biography:
      '它眼睛不太好，鼻子却闻得出哪一铲土里藏着故事。玉珠、陶罐、半粒稻谷它都挖到过，最宝贝的是那半粒稻谷。它的洞总是七拐八弯，因为每次遇见蚯蚓，它都要让路。有时它会从地下先到终点，顶着一头土朝你挥手。',
  },
  {
    id: 8,
    key: 'moonheron',
    name: '月影鹭',
    namePinyin: 'yueyinglu',
    element: Element.WATER,
    rarity: 3,
    origin: '三潭印月',
    favoriteFoods: ['orange', 'watermelon'],
    story: '中秋的夜里，三潭印月的水面上有许多个月亮，其中一个会飞。',
    biography:
      '白天它藏在石塔的影子里，等月亮升起来才出来散步。它踩在水面上不起波纹，只留下一小圈银光。听说遇见过它的人，当晚都睡得很香。它不爱出声，但你夜跑的时候，它会一直飞在你前面半步。',
  },
];

/**
 * Has one entry for each element, in an order of its own that differs from the order of the
 * species. Look entries up by element, not by position.
 */
export const elements = [
  {
    element: Element.GRASS,
    key: 'grass',
    name: '草',
    colorHex: '#1FFD91',
    description: '从泥土里冒出来的小小力气',
  },
  {
    element: Element.MOUNTAIN,
    key: 'mountain',
    name: '山',
    colorHex: '#FFE60F',
    description: '慢慢来，稳稳地站着',
  },
  {
    element: Element.WIND,
    key: 'wind',
    name: '风',
    colorHex: '#97DCFB',
    description: '哪里有路口，就往哪里去',
  },
  {
    element: Element.FOREST,
    key: 'forest',
    name: '林',
    colorHex: '#0AC896',
    description: '树荫底下，总有位置留给你',
  },
  {
    element: Element.FIRE,
    key: 'fire',
    name: '火',
    colorHex: '#FF8C00',
    description: '心里热乎乎的，跑起来更快',
  },
  {
    element: Element.EARTH,
    key: 'earth',
    name: '土',
    colorHex: '#D9A066',
    description: '什么都接得住，什么都长得出',
  },
  {
    element: Element.WATER,
    key: 'water',
    name: '水',
    colorHex: '#00CAFD',
    description: '遇到石头，就绕个弯继续走',
  },
] as const;
