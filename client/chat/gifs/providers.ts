import { API_BASE } from '#core/platform/origins.ts';

const env = import.meta.env;

/** Where GIFs are searched: settings of the build. Without them the page's own server is asked. */
export const GIPHY = {
  origin: env.VITE_GIPHY_ORIGIN || API_BASE,
  key: env.VITE_GIPHY_KEY || 'local',
  /** For one more try. */
  fallbackKey: env.VITE_GIPHY_FALLBACK_KEY || 'local-fallback',
};

export const KLIPY = {
  origin: env.VITE_KLIPY_ORIGIN || API_BASE,
  key: env.VITE_KLIPY_KEY || 'local',
};
