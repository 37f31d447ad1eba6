/** The colours of a landscape at a time of day. */
export interface Light {
  /**
   * Drawing code compares these names to choose stars, lit tents, floodlights or autumn leaves, so
   * a new name gets the daytime branches until those checks know it.
   */
  name: 'morning' | 'day' | 'sunset' | 'dusk' | 'night' | 'mist' | 'autumn';
  /** From the top of the sky to the horizon. */
  sky: [string, string, string];
  /**
   * Colours the moon too, and is mixed into other surfaces to brighten them.
   */
  sun: string;
  /**
   * The start of the scale on which ranges of hills are tinted; nearHills is its end.
   */
  farHills: string;
  nearHills: string;
  /**
   * The main colour of meadows, also mixed into paths and slopes.
   */
  ground: string;
  /**
   * Serves as the dark end of the ground as well, at the bottom of slopes and meadows.
   */
  trees: string;
}

/**
 * Holds one entry for each name. The campfire looks up the entry called 'night', so that one has
 * to remain.
 */
export const lights: readonly Light[] = [
  {
    name: 'morning',
    sky: ['#8FDCCB', '#C9F0DC', '#FFF4D6'],
    sun: '#FFFBEA',
    farHills: '#A6DCCB',
    nearHills: '#2E8A6E',
    ground: '#1D6B55',
    trees: '#124B3D',
  },
  {
    name: 'day',
    sky: ['#5FBDE3', '#A5DDEB', '#E6F7EC'],
    sun: '#FFFFFF',
    farHills: '#93CBD2',
    nearHills: '#2F8E62',
    ground: '#3FA26B',
    trees: '#17563F',
  },
  {
    name: 'sunset',
    sky: ['#F08A7B', '#FBB88E', '#FFE7B5'],
    sun: '#FFF6D8',
    farHills: '#EFA593',
    nearHills: '#7A5269',
    ground: '#4B3A55',
    trees: '#332A44',
  },
  {
    name: 'dusk',
    sky: ['#2F4A78', '#7A7CA8', '#F5B79B'],
    sun: '#FFE3C2',
    farHills: '#8F86AB',
    nearHills: '#2F4567',
    ground: '#20344F',
    trees: '#16253B',
  },
  {
    name: 'night',
    sky: ['#0E2238', '#16455A', '#3C8C83'],
    sun: '#F5F7E6',
    farHills: '#2F7278',
    nearHills: '#123A48',
    ground: '#0E2C39',
    trees: '#081C27',
  },
  {
    name: 'mist',
    sky: ['#CFE3DF', '#E4EEE9', '#F8F8F0'],
    sun: '#F7A58B',
    farHills: '#C4D9D3',
    nearHills: '#5B8A80',
    ground: '#41706A',
    trees: '#2A5350',
  },
  {
    name: 'autumn',
    sky: ['#8CC9D6', '#D5E9DC', '#FFF0CF'],
    sun: '#FFFDF0',
    farHills: '#C9CFA9',
    nearHills: '#C4883F',
    ground: '#BF9644',
    trees: '#7D5426',
  },
];

/** Bamboo and tea stay green all year. */
export const keepGreen = (light: Light): Light =>
  light.name === 'autumn' ? { ...light, ground: '#6FA348', trees: '#2C5F3C' } : light;
