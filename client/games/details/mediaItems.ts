import type { GameDetails } from '#contract/library/games.ts';
import { getMediaUrl } from '#core/platform/origins.ts';

export type MediaItem =
  | { readonly kind: 'trailer'; readonly name: string; readonly thumb: string; readonly hls: string }
  /** `number` is counted from 1. */
  | { readonly kind: 'shot'; readonly number: number; readonly url: string };

/** Returns a game's trailers, followed by its screenshots. */
export const getMediaItems = ({ trailers = [], screenshots }: GameDetails): readonly MediaItem[] => [
  ...trailers.map(({ name, thumbnail, hls }) => ({
    kind: 'trailer' as const,
    name,
    thumb: getMediaUrl(thumbnail),
    hls: getMediaUrl(hls),
  })),
  ...screenshots.map((url, index) => ({ kind: 'shot' as const, number: index + 1, url: getMediaUrl(url) })),
];

/** Returns the URL of the screenshot's large version, which has the same name without the size. */
export const getLargeScreenshot = (url: string): string => url.replace(/\.\d+x\d+\.jpg/, '.1920x1080.jpg');
