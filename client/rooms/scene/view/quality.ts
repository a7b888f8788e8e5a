import { useSettings } from '#core/settings/settings.ts';

/** The rendering settings for each quality. A change applies when the user next enters a room. */
const QUALITIES = {
  high: { antialias: true, pixelRatio: 1.25, hasShadows: true, framesPerSecond: 30 },
  medium: { antialias: false, pixelRatio: 1, hasShadows: true, framesPerSecond: 30 },
  low: { antialias: false, pixelRatio: 0.75, hasShadows: false, framesPerSecond: 24 },
} as const;

type RoomQuality = (typeof QUALITIES)[keyof typeof QUALITIES];
export const readQuality = (): RoomQuality => QUALITIES[useSettings.getState().roomQuality];
