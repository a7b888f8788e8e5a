import type { ViewPoint } from '../../scene/loungeScene.ts';

/** Left free at the sides, for the header above, and for the bar below. */
const SIDE = 8;
const HEADER = 88;
const BAR = 108;

export type TvBoxSizes = {
  readonly view: { readonly width: number; readonly height: number };
  /** What stands in the box, as large as it would like to be. */
  readonly content: { readonly width: number; readonly height: number };
  /** The chat, which the box stays above. */
  readonly chat: { readonly left: number; readonly right: number; readonly top: number } | null;
};

/** Where the television's controls stand: under its screen as far as there is room, in pixels of the view. */
export function tvBoxPlace({ x, y }: ViewPoint, { view, content, chat }: TvBoxSizes) {
  const width = Math.min(content.width, view.width - 2 * SIDE);
  const left = Math.max(SIDE, Math.min(x - width / 2, view.width - width - SIDE));
  const isOverChat = chat !== null && left < chat.right + SIDE && left + width > chat.left - SIDE;
  const limit = isOverChat ? Math.min(view.height - BAR, chat.top - 10) : view.height - BAR;
  const maxHeight = Math.max(0, limit - HEADER);
  const height = Math.min(content.height, maxHeight);
  return { left, top: Math.max(HEADER, Math.min(limit - height, y)), maxHeight };
}
