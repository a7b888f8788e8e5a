import type { Okey101State } from '#rules/tablegames/okey101Rules.ts';
import { OkeyTile, OkeyTileButton } from '../tiles/OkeyTile.tsx';
import tiles from '../tiles/tile.module.css';
import { takesTiles } from '../tiles/tileDrag.ts';
import styles from './melds.module.css';

type OkeyMeldsProps = {
  readonly state: Okey101State;
  readonly mayPlay: boolean;
  /** The selected tile, when it is the only one: it can be laid on a meld. */
  readonly single: number | undefined;
  onMeld(meld: number, tile: number, target?: number): void;
};

/** The melds that lie on the table in 101 Okey. */
export function OkeyMelds({ state: { table, joker }, mayPlay, single, onMeld }: OkeyMeldsProps) {
  if (table.length === 0) return <p>No melds on the table yet</p>;
  return (
    <div className={styles.melds}>
      {table.map((meld, at) => {
        // The tile under the pointer, by its place among the tiles.
        const drop = (tile: number, target: Element) => {
          const hit = target.closest(`.${tiles.tile}`);
          const place = hit?.parentElement ? [...hit.parentElement.children].indexOf(hit) : -1;
          onMeld(at, tile, meld[place]);
        };
        return (
          <span key={meld.join()} className={styles.meld} {...(mayPlay && takesTiles(drop))}>
            {meld.map(tile =>
              mayPlay && single !== undefined ? (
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
