import { useEffect, useRef } from 'react';
import { chooseTabByKey } from './chooseTabByKey';
import styles from './tabs.module.css';

export interface TextTabItem {
  name: string;
  /** Shown instead of the name. */
  imageUrl?: string;
  /** Shown before the name. */
  iconUrl?: string | undefined;
}

interface TextTabBarProps {
  items: readonly TextTabItem[];
  selectedIndex: number;
  onSelect: (index: number) => void;
  /** `large` is for the top of a page: the selected name grows. */
  size?: 'medium' | 'large';
  /** The tabs share the width equally. Otherwise they start at the left and scroll. */
  isStretched?: boolean;
  className?: string;
}

export function TextTabBar({
  items,
  selectedIndex,
  onSelect,
  size = 'medium',
  isStretched,
  className = '',
}: TextTabBarProps) {
  const bar = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const tab = bar.current?.children[selectedIndex] as HTMLElement | undefined;
    if (!bar.current || !tab) return;
    const middle = tab.offsetLeft + tab.offsetWidth / 2;
    bar.current.scrollTo({ left: middle - bar.current.clientWidth / 2, behavior: 'smooth' });
  }, [selectedIndex]);

  return (
    <div
      ref={bar}
      className={`${styles.bar} ${className}`}
      role="tablist"
      onKeyDown={chooseTabByKey}
      data-size={size}
      data-stretched={isStretched}
    >
      {items.map(({ name, imageUrl, iconUrl }, index) => (
        <button
          key={name}
          type="button"
          role="tab"
          className={styles.tab}
          aria-selected={index === selectedIndex}
          onClick={() => onSelect(index)}
        >
          {iconUrl && <img src={iconUrl} width={28} height={28} alt="" loading="lazy" />}
          {imageUrl ? <img src={imageUrl} height={28} alt={name} /> : <span>{name}</span>}
        </button>
      ))}
    </div>
  );
}
