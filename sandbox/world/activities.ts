/** `theme` is the name of the activity's pictures. */
export const activities = [
  { tagId: 101, name: '徒步', theme: 'hiking', description: '用脚步丈量山野' },
  { tagId: 102, name: '登山', theme: 'peak', description: '上去看一看更远的地方' },
  { tagId: 103, name: '露营', theme: 'camping', description: '把客厅搬到星空下' },
  { tagId: 104, name: '骑行', theme: 'cycling', description: '风在耳边，路在脚下' },
  { tagId: 105, name: '跑步', theme: 'running', description: '跑起来，就有风' },
  { tagId: 106, name: '桨板', theme: 'paddle', description: '站在水面上看世界' },
  { tagId: 107, name: '羽毛球', theme: 'badminton', description: '挥拍两小时，快乐一整周' },
  { tagId: 108, name: '攀岩', theme: 'climbing', description: '和重力讲讲道理' },
  { tagId: 109, name: '越野跑', theme: 'trail', description: '山里的路，跑着走' },
  { tagId: 110, name: '城市漫步', theme: 'citywalk', description: '重新认识住着的城市' },
  { tagId: 111, name: '溯溪', theme: 'stream', description: '逆流而上的夏天' },
  { tagId: 112, name: '茶山', theme: 'tea', description: '走进一片绿里' },
] as const;

/**
 * Built from the list, whose `as const` keeps the exact names. A new row extends this type, and a
 * misspelt theme in a plan no longer compiles.
 */
export type Theme = (typeof activities)[number]['theme'];

/** Risky activities, where participants must share their number with the organiser. */
export const riskyThemes: readonly Theme[] = ['peak', 'climbing', 'stream'];

/**
 * Looks the theme up in the list: `peak` gives 102. The type admits only themes that have a row,
 * so 0 is left for values that bypass it.
 */
export const tagIdOf = (theme: Theme): number =>
  activities.find((activity) => activity.theme === theme)?.tagId ?? 0;
