import { getEntries } from '#rules/keys.ts';
import { contrast, luminance } from './contrast.ts';

/** Colours by CSS variable. */
export type Palette = Readonly<Record<string, string>>;

/**
 * The areas of the window, by their background. In a custom theme, each can be dark or light, so each has its own text
 * colours. `tokens.css` lists the same elements. Fields over a picture keep the colours of the dark glass around them.
 */
const AREAS = {
  '--bg-app': 'body',
  '--bg-rail': '.rail',
  '--bg-sidebar': '.sheet',
  '--bg-main': '.sheet.main',
  '--bg-input': '.float, :is(.field, .composer):not(:is(.glass, .stage) *)',
} as const;

/** Fallback text colours, for areas where the picked colour has too little contrast. */
const DARK = '#1d0f14';
const LIGHT = '#ffffff';

/** Minimum contrast of the picked text colour. */
const READABLE = 4.5;
/** Minimum contrast of muted text and status colours. Higher, because the backdrop shines through most areas. */
const CLEAR = 6;

/** Returns the picked text colour, or a better one if that can't be read on this background. */
function getText(ground: string, { '--text': picked = '' }: Palette): string {
  if (contrast(picked, ground) >= READABLE) return picked;
  return contrast(DARK, ground) > contrast(LIGHT, ground) ? DARK : LIGHT;
}

/** True if the text on this background is light. */
const isDark = (ground: string, palette: Palette): boolean =>
  (luminance(ground) ?? 0) < (luminance(getText(ground, palette)) ?? 1);

/** Returns the colours for everything in an area with this background. */
function getAreaColors(ground: string, palette: Palette): Palette {
  const text = getText(ground, palette);
  const hasLightText = isDark(ground, palette);
  const light = (luminance(ground) ?? 0) + 0.05;
  const readable = (hasLightText ? light * CLEAR : light / CLEAR) - 0.05;
  /** The lightness at which colours become readable here. In OKLab, this is the cube root of the luminance. */
  const limit = Math.cbrt(Math.min(1, Math.max(0, readable)));
  const toReadable = (color: string) =>
    `oklch(from ${color} ${hasLightText ? 'max' : 'min'}(l, ${limit}) c h)`;
  // The backgrounds of fields and buttons in this area. If the text can't be read on one of them, the area's
  // own background replaces it.
  const backgrounds = getEntries(AREAS).map(([name]) => {
    const { [name]: color = '' } = palette;
    return [name, contrast(text, color) < READABLE ? ground : color];
  });
  return {
    'color-scheme': hasLightText ? 'dark' : 'light',
    color: 'var(--text)',
    '--text': text,
    '--text-muted': toReadable(`color-mix(in oklab, ${text} 79%, ${ground})`),
    '--text-dim': toReadable(`color-mix(in oklab, ${text} 70%, ${ground})`),
    '--ink-lo': `${hasLightText ? Math.max(0.755, limit) : 0}`,
    '--ink-hi': `${hasLightText ? 1 : Math.min(0.46, limit)}`,
    '--ok': toReadable('var(--green)'),
    '--warn': toReadable('var(--yellow)'),
    '--danger': toReadable('var(--red)'),
    '--info': toReadable('var(--blue)'),
    '--idle': toReadable('var(--yellow)'),
    ...Object.fromEntries(backgrounds),
    '--bg-panel': 'var(--bg-sidebar)',
    '--bg-hover': 'color-mix(in oklab, var(--text) 3%, var(--bg-input))',
    '--bg-active': 'color-mix(in oklab, var(--text) 9%, var(--bg-input))',
  };
}

/**
 * True if some areas need dark text and others light text. With glass effects, a dark area that shines through a
 * light one would make it grey.
 */
export const hasMixedAreas = (palette: Palette): boolean =>
  new Set(getEntries(AREAS).map(([name]) => isDark(palette[name] ?? '', palette))).size > 1;

export const getAreaStyles = (palette: Palette): string =>
  getEntries(AREAS)
    .map(([name, elements]) => {
      const colors = getEntries(getAreaColors(palette[name] ?? '', palette));
      return `:where(${elements}) { ${colors.map(([name, color]) => `${name}: ${color};`).join(' ')} }`;
    })
    .join('\n');
