/*
 * Draws one tile as a back, an image or a button. The image and the button share the same face and
 * attributes, so they look alike and differ only in role and label. The hidden tile is checked
 * before decoding, as it has no colour or number to show.
 */
import type { ComponentProps } from 'react';
import {
  decodeOkeyTile,
  HIDDEN_TILE,
  isWildTile,
  OKEY_COLORS,
  type TileValue,
} from '#rules/tablegames/okey/okeyTiles.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './tile.module.css';

export function okeyTileName(tile: number): string {
  if (tile === HIDDEN_TILE) return 'hidden tile';
  const { color, number, fakeJoker } = decodeOkeyTile(tile);
  return fakeJoker ? 'fake joker' : `${OKEY_COLORS[color]} ${number}`;
}

/**
 * `okey` is the value that is wild in this deal; it affects the styling and the button's label,
 * not the face.
 */
type OkeyTileProps = {
  readonly tile: number;
  readonly okey: TileValue;
};

function Face({ tile }: Pick<OkeyTileProps, 'tile'>) {
  if (tile === HIDDEN_TILE) return null;
  const { number, fakeJoker } = decodeOkeyTile(tile);
  return (
    <>
      <b>{fakeJoker ? '♣' : number}</b>
      <i />
    </>
  );
}

/**
 * Colours are chosen in the stylesheet through `data-color`. A fake joker gets "joker" there
 * instead of its decoded colour, and a hidden tile gets no such attribute.
 */
function getTileProps({ tile, okey }: OkeyTileProps) {
  if (tile === HIDDEN_TILE) return { className: joinClasses(styles.tile, styles.back) };
  const { color, fakeJoker } = decodeOkeyTile(tile);
  return {
    className: joinClasses(styles.tile, isWildTile(tile, okey) && styles.wild),
    'data-color': fakeJoker ? 'joker' : OKEY_COLORS[color],
  };
}

export const OkeyTileBack = ({ text }: { readonly text: string | number }) => (
  <span className={joinClasses(styles.tile, styles.back)}>
    <b>{text}</b>
  </span>
);

/**
 * A given `label` replaces the tile's name for screen readers.
 */
export const OkeyTile = ({ tile, okey, label }: OkeyTileProps & { readonly label?: string }) => (
  <span {...getTileProps({ tile, okey })} role="img" aria-label={label ?? okeyTileName(tile)}>
    <Face tile={tile} />
  </span>
);

/**
 * `rest` is spread last, so a caller's className or aria-label replaces the one computed here.
 */
export function OkeyTileButton({ tile, okey, ...rest }: OkeyTileProps & ComponentProps<'button'>) {
  const name = okeyTileName(tile);
  return (
    <button
      type="button"
      {...getTileProps({ tile, okey })}
      aria-label={isWildTile(tile, okey) ? `${name} (okey)` : name}
      {...rest}
    >
      <Face tile={tile} />
    </button>
  );
}
