import type { GameDetails } from '#contract/library/games.ts';
import { mediaUrl } from '#core/platform/origins.ts';

export type MediaItem =
  | { readonly kind: 'trailer'; readonly name: string; readonly thumb: string; readonly hls: string }
  /** Starts at 1. */
  | { readonly kind: 'shot'; readonly number: number; readonly url: string };

/** Returns a game's trailers, then its screenshots. */
export const mediaItems = ({ trailers = [], screenshots }: GameDetails): readonly MediaItem[] => [
  ...trailers.map(({ name, thumbnail, hls }) => ({
    kind: 'trailer' as const,
    name,
    thumb: mediaUrl(thumbnail),
    hls: mediaUrl(hls),
  })),
  ...screenshots.map((url, index) => ({ kind: 'shot' as const, number: index + 1, url: mediaUrl(url) })),
];

/** Returns the address of a screenshot's large version, which the store keeps as well. */
export const largeShot = (url: string): string => url.replace(/\.\d+x\d+\.jpg/, '.1920x1080.jpg');
