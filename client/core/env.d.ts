/**
 * Types the `VITE_` settings that the client reads from `import.meta.env`. Each is optional, so
 * code that reads one has to handle `undefined`.
 */
interface ImportMetaEnv {
  readonly VITE_API_BASE?: string;
  readonly VITE_WEB_APP_ORIGIN?: string;
  readonly VITE_DOWNLOAD_ORIGIN?: string;
  readonly VITE_GIPHY_ORIGIN?: string;
  readonly VITE_GIPHY_KEY?: string;
  readonly VITE_GIPHY_FALLBACK_KEY?: string;
  readonly VITE_GIPHY_DOMAIN?: string;
  readonly VITE_KLIPY_ORIGIN?: string;
  readonly VITE_KLIPY_KEY?: string;
  readonly VITE_KLIPY_DOMAIN?: string;
  readonly VITE_GAME_PICTURES_ORIGIN?: string;
  readonly VITE_MEDIA_LIBRARY_ORIGIN?: string;
}
