/** Services that show movies and series. One of them has no logo. */
export const SERVICES = [
  { name: 'Lantern', color: '#c9603a', hasLogo: true },
  { name: 'Kino Nord', color: '#3d62ad', hasLogo: true },
  { name: 'Paperplay', color: '#3f8f6a', hasLogo: true },
  { name: 'Tin Can TV', color: '#6a5bb0', hasLogo: true },
  { name: 'Harbor+', color: '#2f7f86', hasLogo: true },
  { name: 'The Reel Shelf', color: '#a8527e', hasLogo: false },
] as const;

/**
 * Centers the first character of the name in white on a 60 by 60 square in the service's color, so
 * Kino Nord becomes a white K. `hasLogo` plays no part here, so deciding whether to show a logo is
 * up to the caller.
 */
export const drawLogo = ({ name, color }: (typeof SERVICES)[number]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 60 60"><path fill="${color}" d="M0 0h60v60H0z"/><text x="30" y="41" fill="#fff" font-family="sans-serif" font-weight="700" font-size="32" text-anchor="middle">${name[0]}</text></svg>`;
