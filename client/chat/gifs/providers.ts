import { API_BASE } from '#core/platform/origins.ts';

const env = import.meta.env;

/** Settings of the GIF providers, which are set when the app is built. By default, the app's own server is used. */
export const GIPHY = {
  origin: env.VITE_GIPHY_ORIGIN || API_BASE,
  key: env.VITE_GIPHY_KEY || 'local',
  /** Used if a request with `key` fails. */
  fallbackKey: env.VITE_GIPHY_FALLBACK_KEY || 'local-fallback',
};

export const KLIPY = {
  origin: env.VITE_KLIPY_ORIGIN || API_BASE,
  key: env.VITE_KLIPY_KEY || 'local',
};
