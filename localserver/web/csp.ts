/** Every place outside this server that the client reaches, and nothing else. */
const GIF_SEARCH = ['https://api.giphy.com', 'https://api.klipy.com'];
const GAME_TRAILERS = ['https://*.steamstatic.com'];
/** They play the theme songs of profiles. */
const MUSIC_PLAYERS = ['https://open.spotify.com', 'https://www.youtube-nocookie.com'];

const policy: Readonly<Record<string, readonly string[]>> = {
  'default-src': ["'self'"],
  'script-src': ["'self'"],
  'style-src': ["'self'"],
  'font-src': ["'self'", 'data:'],
  // Link previews, GIFs and game art come from anywhere.
  'img-src': ["'self'", 'data:', 'blob:', 'https:'],
  'media-src': ["'self'", 'data:', 'blob:', 'https:'],
  'connect-src': ["'self'", 'blob:', 'data:', ...GIF_SEARCH, ...GAME_TRAILERS],
  'frame-src': ["'self'", ...MUSIC_PLAYERS],
  'worker-src': ["'self'", 'blob:'],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  'form-action': ["'self'"],
  'frame-ancestors': ["'none'"],
};

/** Sent with every page of the client. */
export const securityHeaders = {
  'Content-Security-Policy': Object.entries(policy)
    .map(([directive, sources]) => `${directive} ${sources.join(' ')}`)
    .join('; '),
  'Permissions-Policy': 'camera=(self), microphone=(self), display-capture=(self), geolocation=()',
  // Video players refuse to play for pages that hide where they are.
  'Referrer-Policy': 'strict-origin-when-cross-origin',
};
