interface ImportMetaEnv {
  readonly VITE_API_BASE?: string;
  readonly VITE_WEB_APP_ORIGIN?: string;
  readonly VITE_DOWNLOAD_ORIGIN?: string;
}
