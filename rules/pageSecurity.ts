/**
 * Where the client's page may load from, and nothing else. A screen that reaches further adds its place here; the
 * journeys fail until it does.
 */
const policy: Readonly<Record<string, readonly string[]>> = {
  'default-src': ["'self'"],
  // The page that plays linked videos, and the players of theme songs.
  'frame-src': ["'self'", 'https://open.spotify.com', 'https://www.youtube-nocookie.com'],
  // Messages may show pictures and clips of other servers. `blob:` is a file that waits in the composer, `data:` a
  // picture so small that the build puts it into the code.
  'img-src': ["'self'", 'blob:', 'data:', 'https:'],
  // `data:` is a sound of the interface, or the user's own ringtone.
  'media-src': ["'self'", 'blob:', 'data:', 'https:'],
  // Pictures are fetched when they are copied or saved, wherever they lie, and GIFs are searched at their providers.
  'connect-src': ["'self'", 'blob:', 'https:'],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  // Every form is sent by the page's own code.
  'form-action': ["'none'"],
  'frame-ancestors': ["'none'"],
};

const REACH_SERVER = ['img-src', 'media-src', 'connect-src', 'frame-src'];

/** Where one's own server is, if the page comes from elsewhere: its address, and that of its sockets. */
const withServer = (server: string | undefined) => (directive: string) =>
  server && REACH_SERVER.includes(directive) ? [server, server.replace(/^http/, 'ws')] : [];

/** Sent with every page of the client. The desktop program brings its pages along, and names the server. */
export const securityHeaders = (server?: string) => ({
  'Content-Security-Policy': Object.entries(policy)
    .map(([directive, sources]) => [directive, ...sources, ...withServer(server)(directive)].join(' '))
    .join('; '),
  'Permissions-Policy': 'camera=(self), microphone=(self), display-capture=(self), geolocation=()',
  // Video players refuse to play for pages that hide where they are.
  'Referrer-Policy': 'strict-origin-when-cross-origin',
});
