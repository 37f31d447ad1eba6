/** The sandbox's people who walk near users. Their names are in `people.ts`. */
export const walkerNames = [
  '何田田',
  '徐来',
  '宋晚晴',
  '小北',
  '叶青禾',
  '宋远',
  '方小舟',
  '白杨',
  '江月',
  '牧之',
  '唐糖',
  '石头',
] as const;

/** Metres per second: most walk, one runs. */
export const walkerSpeeds = [1.1, 1.3, 0.9, 2.7] as const;
export const teamSpeed = 1.1;
