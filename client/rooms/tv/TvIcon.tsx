/** Icons on a grid of 24 × 24. Their paths are filled, or only outlined if `isDrawn` is set. */
const TV_CONTROL_ICONS = {
  Youtube: {
    path: 'M6.5 4.5h11a4.5 4.5 0 0 1 4.5 4.5v6a4.5 4.5 0 0 1-4.5 4.5h-11A4.5 4.5 0 0 1 2 15V9a4.5 4.5 0 0 1 4.5-4.5Zm3.7 4.1v6.8a.6.6 0 0 0 .9.5l5.7-3.4a.6.6 0 0 0 0-1L11.1 8.1a.6.6 0 0 0-.9.5Z',
  },
  Focus: {
    isDrawn: true,
    path: 'M3 7V5a2 2 0 0 1 2-2h2M17 3h2a2 2 0 0 1 2 2v2M21 17v2a2 2 0 0 1-2 2h-2M7 21H5a2 2 0 0 1-2-2v-2',
  },
  Play: { path: 'M7 5.2v13.6a1.2 1.2 0 0 0 1.9 1l10-6.8a1.2 1.2 0 0 0 0-2l-10-6.8a1.2 1.2 0 0 0-1.9 1Z' },
  Pause: {
    path: 'M7.4 4h1.7a1.4 1.4 0 0 1 1.4 1.4v13.2A1.4 1.4 0 0 1 9.1 20H7.4A1.4 1.4 0 0 1 6 18.6V5.4A1.4 1.4 0 0 1 7.4 4Zm7.5 0h1.7A1.4 1.4 0 0 1 18 5.4v13.2a1.4 1.4 0 0 1-1.4 1.4h-1.7a1.4 1.4 0 0 1-1.4-1.4V5.4A1.4 1.4 0 0 1 14.9 4Z',
  },
  Next: {
    path: 'M5 5.2v13.6a1.2 1.2 0 0 0 1.9 1l9.6-6.8a1.2 1.2 0 0 0 0-2L6.9 4.2a1.2 1.2 0 0 0-1.9 1ZM18.8 4.5a1.3 1.3 0 0 1 1.4 1.3v12.4a1.35 1.35 0 0 1-2.7 0V5.8a1.3 1.3 0 0 1 1.3-1.3Z',
  },
  Stop: {
    path: 'M8.1 5.5h7.8a2.6 2.6 0 0 1 2.6 2.6v7.8a2.6 2.6 0 0 1-2.6 2.6H8.1a2.6 2.6 0 0 1-2.6-2.6V8.1a2.6 2.6 0 0 1 2.6-2.6Z',
  },
  Back10: { isDrawn: true, path: 'M7.5 4 3.5 8l4 4M3.5 8H15a5.5 5.5 0 0 1 0 11H7' },
  Fwd10: { isDrawn: true, path: 'm16.5 4 4 4-4 4M20.5 8H9a5.5 5.5 0 0 0 0 11h8' },
  Sound: { isDrawn: true, path: 'M11 5 6.5 9H3v6h3.5L11 19ZM15 9a4.5 4.5 0 0 1 0 6M18 6a8.5 8.5 0 0 1 0 12' },
  Muted: { isDrawn: true, path: 'M11 5 6.5 9H3v6h3.5L11 19ZM16 9.5l5 5M21 9.5l-5 5' },
  CC: {
    path: 'M5 4.5h14a3 3 0 0 1 3 3v9a3 3 0 0 1-3 3H5a3 3 0 0 1-3-3v-9a3 3 0 0 1 3-3Zm5.9 5.6a3 3 0 1 0 0 3.8l-1.3-1.1a1.3 1.3 0 1 1 0-1.6l1.3-1.1Zm7 0a3 3 0 1 0 0 3.8l-1.3-1.1a1.3 1.3 0 1 1 0-1.6l1.3-1.1Z',
  },
} as const satisfies Readonly<Record<string, { readonly path: string; readonly isDrawn?: true }>>;

/**
 * Accepts only the names in the table above, so a misspelt icon is a type error. A new icon needs
 * just an entry there, drawn to fit the 24 × 24 grid.
 */
export function TvIcon({ name }: { readonly name: keyof typeof TV_CONTROL_ICONS }) {
  // Tests whether the key exists, because filled icons have no `isDrawn` property to read. The
  // table's type allows no value but true, so having the key is enough. The even-odd rule makes
  // inner shapes into holes whatever their direction, such as the triangle in `Youtube` and the
  // letters in `CC`.
  const icon = TV_CONTROL_ICONS[name];
  const look =
    'isDrawn' in icon
      ? ({
          fill: 'none',
          stroke: 'currentColor',
          strokeWidth: 2,
          strokeLinecap: 'round',
          strokeLinejoin: 'round',
        } as const)
      : ({ fill: 'currentColor', fillRule: 'evenodd' } as const);
  // The grid is shown at 16 pixels, two thirds of its size, so a stroke of 2 becomes about 1.3
  // pixels wide. The icon is hidden from screen readers, so the button around it must supply the
  // label.
  return (
    <svg viewBox="0 0 24 24" width="16" height="16" aria-hidden="true">
      <path d={icon.path} {...look} />
    </svg>
  );
}
