/*
 * Words a find by its state, with one fixed text for pets and three for chests.
 */
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import type { Find } from './mapItems';

/** What a person hears who stands before it. */
export function describeFind(find: Find): { title: string; text: string } {
  if (find.kind === 'pet') return { title: '草丛里有动静', text: '点一下，看看是哪只幻兽' };
  const { loot, emptyUntil, possibility } = find;
  // Comes before the check of `emptyUntil`, since a chest that was just opened can have both.
  if (loot) return { title: '宝箱打开了', text: `${loot}，已经放进背包` };
  if (!emptyUntil)
    return { title: '身边有个宝箱', text: possibility && `里面可能有${possibility}` };
  const time = formatDateWithPattern(emptyUntil, DateDisplayFormat.hourOnly);
  return { title: '这个宝箱空了', text: `${time} 以后再来看看` };
}
