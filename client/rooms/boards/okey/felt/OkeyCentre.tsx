/*
 * Draws the middle of the felt: the indicator, the pile as a face-down button with its count, and
 * the okey. It holds no state, and a press on the pile is reported through onDraw.
 */
import type { ReactNode } from 'react';
import { getValueIndex } from '#rules/tablegames/okey/okeyTiles.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import type { OkeyInPlay } from '../okeyMoves.ts';
import { OkeyTile, OkeyTileBack, okeyTileName } from '../tiles/OkeyTile.tsx';
import tiles from '../tiles/tile.module.css';
import styles from './centre.module.css';

type OkeyCentreProps = {
  readonly view: OkeyInPlay;
  readonly mustDraw: boolean;
  /**
   * Takes no argument, because the felt already binds it to the pile.
   */
  onDraw(): void;
  /** Shown below the pile. */
  readonly children: ReactNode;
};

/** Shows the pile, and which tiles are wild. */
export function OkeyCentre({ view, mustDraw, onDraw, children }: OkeyCentreProps) {
  const { pile, indicator, joker } = view.state;
  // The tile to show as the okey, derived from joker. The joker itself goes to both face-up tiles
  // as their okey property.
  const okey = getValueIndex(joker);
  // An empty pile can't be pressed even when a draw is due. The button stays in place and shows 0.
  const canDraw = mustDraw && pile.length > 0;
  return (
    <div className={styles.middle} data-melds={view.game === 'okey101' || undefined}>
      <div className={styles.centre}>
        <figure>
          <figcaption>Indicator</figcaption>
          <OkeyTile tile={indicator} okey={joker} />
        </figure>
        <button
          type="button"
          className={joinClasses(styles.pile, canDraw && tiles.offered)}
          aria-label={`draw from pile, ${pile.length} left`}
          disabled={!canDraw}
          onClick={onDraw}
        >
          <OkeyTileBack text={pile.length} />
        </button>
        <figure>
          <figcaption>Okey</figcaption>
          <OkeyTile tile={okey} okey={joker} label={`okey is ${okeyTileName(okey)}`} />
        </figure>
      </div>
      {children}
    </div>
  );
}
