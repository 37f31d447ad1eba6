import styles from './goodsRarity.module.css';

/** Written as on a sticker: in colours, with a black line around. */
export function GoodsRarity({ rarity }: { rarity: number }) {
  const level = Math.min(Math.max(rarity, 1), 3);
  const name = ['普通', '稀有', '非凡'][level - 1];
  return (
    <span className={styles.rarity} data-level={level} data-name={name}>
      <span>{name}</span>
    </span>
  );
}
