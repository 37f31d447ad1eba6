/*
 * Reads display data from goods whose item type is optional.
 */
import type { ShelvesGoods } from '#/proto/gen/shelves_pb';

export const itemTypeOf = ({ choice }: ShelvesGoods) =>
  choice.case === 'itemType' ? choice.value : undefined;

/**
 * The || also skips an empty pictureUrl, which ?? would keep.
 */
export const pictureOf = (goods: ShelvesGoods): string | undefined =>
  goods.pictureUrl || itemTypeOf(goods)?.iconUrl;
