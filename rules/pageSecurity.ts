/**
 * The sources that the client's page can load from. If a screen needs another one, add it here. The
 * journeys fail until you do.
 */
const policy: Readonly<Record<string, readonly string[]>> = {
  'default-src': ["'self'"],
  // The page that plays linked videos, and the players of theme songs.
  'frame-src': ["'self'", 'https://open.spotify.com', 'https://www.youtube-nocookie.com'],
  // Messages can show pictures and clips from other websites. `blob:` is for files that are waiting in the composer.
  // `data:` is for pictures that are so small that the build puts them into the code.
  'img-src': ["'self'", 'blob:', 'data:', 'https:'],
  // `data:` is for sounds of the interface, and for the user's own ringtone.
  'media-src': ["'self'", 'blob:', 'data:', 'https:'],
  // Pictures are fetched from anywhere when they are copied or saved, and GIFs are searched at their providers.
  'connect-src': ["'self'", 'blob:', 'https:'],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  // The page's scripts handle all forms, so the browser never submits one.
  'form-action': ["'none'"],
  'frame-ancestors': ["'none'"],
};

const REACH_SERVER = ['img-src', 'media-src', 'connect-src', 'frame-src'];

/** Adds the user's server and its WebSockets, if the page comes from another address. */
const withServer = (server: string | undefined) => (directive: string) =>
  server && REACH_SERVER.includes(directive) ? [server, server.replace(/^http/, 'ws')] : [];

/** Sent with every page of the client. The desktop app contains the page itself, so it passes the address of the server. */
export const securityHeaders = (server?: string) => ({
  'Content-Security-Policy': Object.entries(policy)
    .map(([directive, sources]) => [directive, ...sources, ...withServer(server)(directive)].join(' '))
    .join('; '),
  'Permissions-Policy': 'camera=(self), microphone=(self), display-capture=(self), geolocation=()',
  // Video players refuse to play on pages that hide their address.
  'Referrer-Policy': 'strict-origin-when-cross-origin',
});
