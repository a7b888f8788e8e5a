import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './stage.module.css';
import { getTileWidth } from './tileWidth.ts';

type TileGridProps = {
  count: number;
  /** Prefers full rows to the largest possible tiles. */
  isEven?: boolean;
  children: ReactNode;
};

const GAP = 8;

/** Shows tiles next to each other, as large as possible. */
export function TileGrid({ count, isEven, children }: TileGridProps) {
  const grid = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = grid.current;
    if (!element) return;
    // Changes the element directly, so that nothing renders while the window is being resized.
    const sizes = new ResizeObserver(([box]) => {
      if (!box) return;
      const { width, height } = box.contentRect;
      const tile = getTileWidth(count, { width, height, gap: GAP }, isEven);
      element.style.setProperty('--tile-width', `${tile}px`);
    });
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [count, isEven]);
  return (
    <div
      ref={grid}
      className={styles.grid}
      data-count={count}
      style={{ gap: GAP, '--rows': Math.ceil(count / 2) }}
    >
      {children}
    </div>
  );
}
