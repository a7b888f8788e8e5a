import type { TileValue } from '#rules/tablegames/okey/okeyTiles.ts';
import { moveFocusByArrow } from '../../flat/moveFocusByArrow.ts';
import { OkeyTileButton, okeyTileName } from '../tiles/OkeyTile.tsx';
import { getTileDragProps, getTileDropProps } from '../tiles/tileDrag.ts';
import { RACK_ROW, type Rack } from './okeyRack.ts';
import styles from './rack.module.css';

type OkeyRackProps = {
  readonly rack: Rack;
  readonly okey: TileValue;
  readonly selected: readonly number[];
  readonly single: number | undefined;
  onPress(tile: number, isByKey: boolean): void;
  onPlace(tile: number, slot: number): void;
};

/** Shows the user's tiles. They can be dragged to another slot, or moved by selecting a tile and then a gap. */
export function OkeyRack({ rack, okey, selected, single, onPress, onPlace }: OkeyRackProps) {
  const rows = [0, 1].map(row => rack.slice(row * RACK_ROW, row === 0 ? RACK_ROW : undefined));
  const tabStop = single ?? rack.find(tile => tile !== null);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of buttons, not a form
    <div className={styles.rack} role="group" aria-label="Your tiles" onKeyDown={moveFocusByArrow}>
      {rows.map((row, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: slots never change places
        <ol key={at}>
          {row.map((tile, column) => {
            const slot = at * RACK_ROW + column;
            return (
              <li key={slot} {...getTileDropProps(dropped => onPlace(dropped, slot))}>
                {tile !== null && (
                  <OkeyTileButton
                    {...getTileDragProps(tile)}
                    tile={tile}
                    okey={okey}
                    tabIndex={tile === tabStop ? 0 : -1}
                    aria-pressed={selected.includes(tile)}
                    // Clicks made with the keyboard have a `detail` of 0.
                    onClick={event => onPress(tile, event.detail === 0)}
                  />
                )}
                {tile === null && single !== undefined && (
                  <button
                    type="button"
                    className={styles.gap}
                    tabIndex={-1}
                    aria-label={`move ${okeyTileName(single)} here`}
                    onClick={() => onPlace(single, slot)}
                  />
                )}
              </li>
            );
          })}
        </ol>
      ))}
    </div>
  );
}
