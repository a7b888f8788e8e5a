/*
 * Shows the melds on the table and sizes their tiles to fit the space. A tile can be added by
 * dropping it on a meld or by pressing a meld tile while one rack tile is selected, and both ways
 * end in onMeld. The tile width is written straight to a CSS variable, so a resize needs no
 * render.
 */
import { useLayoutEffect, useRef } from 'react';
import type { Okey101State } from '#rules/tablegames/okey/okey101Rules.ts';
import { OkeyTile, OkeyTileButton } from '../tiles/OkeyTile.tsx';
import tiles from '../tiles/tile.module.css';
import { getTileDropProps } from '../tiles/tileDrag.ts';
import styles from './melds.module.css';
import { getMeldTileWidth } from './meldTileWidth.ts';

type OkeyMeldsProps = {
  readonly state: Okey101State;
  readonly canPlay: boolean;
  /** The selected tile, if there is exactly one. It can be added to a meld. */
  readonly single: number | undefined;
  onMeld(meld: number, tile: number, target?: number): void;
};

export function OkeyMelds({ state: { table, joker }, canPlay, single, onMeld }: OkeyMeldsProps) {
  const box = useRef<HTMLDivElement>(null);
  // A string compares by value, so the effect runs again only when the sizes change, such as from
  // "3,4" to "3,5". The first meld changes it from empty, which starts the effect once the box
  // exists.
  const counts = table.map(meld => meld.length).join();
  useLayoutEffect(() => {
    const element = box.current;
    if (!element) return;
    const fit = () => {
      const { clientWidth: width, clientHeight: height } = element;
      const tile = getMeldTileWidth(counts.split(',').map(Number), { width, height });
      element.style.setProperty('--w', `${tile}px`);
    };
    // The observer also reports when it starts to observe, so the first fit needs no call of its
    // own.
    const sizes = new ResizeObserver(fit);
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [counts]);
  // Has to come after the hooks, which React needs in the same order on each render.
  if (table.length === 0) return <p>No melds on the table yet</p>;
  return (
    <div ref={box} className={styles.melds}>
      {table.map((meld, at) => {
        // Finds the tile under the pointer by its position in the meld.
        const drop = (tile: number, target: Element) => {
          const hit = target.closest(`.${tiles.tile}`);
          // Relies on the meld's elements being its tiles in order. In a meld of 12, 13 and 14, a
          // drop on the second tile gives place 1 and target 13. A drop between tiles gives −1,
          // and so no target.
          const place = hit?.parentElement ? [...hit.parentElement.children].indexOf(hit) : -1;
          onMeld(at, tile, meld[place]);
        };
        // The key consists of the meld's tiles, so a meld that gains a tile is mounted anew.
        return (
          <span key={meld.join()} className={styles.meld} {...(canPlay && getTileDropProps(drop))}>
            {meld.map(tile =>
              canPlay && single !== undefined ? (
                <OkeyTileButton
                  key={tile}
                  tile={tile}
                  okey={joker}
                  onClick={() => onMeld(at, single, tile)}
                />
              ) : (
                <OkeyTile key={tile} tile={tile} okey={joker} />
              ),
            )}
          </span>
        );
      })}
    </div>
  );
}
