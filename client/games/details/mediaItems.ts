import type { GameDetails } from '#contract/library/games.ts';
import { mediaUrl } from '#core/platform/origins.ts';

export type MediaItem =
  | { readonly kind: 'trailer'; readonly name: string; readonly thumb: string; readonly hls: string }
  /** Counted from 1. */
  | { readonly kind: 'shot'; readonly number: number; readonly url: string };

/** A game's trailers, then its screenshots. */
export const mediaItems = ({ trailers = [], screenshots }: GameDetails): readonly MediaItem[] => [
  ...trailers.map(({ name, thumbnail, hls }) => ({
    kind: 'trailer' as const,
    name,
    thumb: mediaUrl(thumbnail),
    hls: mediaUrl(hls),
  })),
  ...screenshots.map((url, index) => ({ kind: 'shot' as const, number: index + 1, url: mediaUrl(url) })),
];

/** The store keeps each screenshot in a size that fills a screen, too. */
export const largeShot = (url: string): string => url.replace(/\.\d+x\d+\.jpg/, '.1920x1080.jpg');
