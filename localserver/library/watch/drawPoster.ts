import type { CatalogTitle } from '../stored.ts';
import { escapeText, titleLines } from '../svgText.ts';

/** Colours of the sky's top and bottom, the light in it, the land, and the text. */
const PALETTES = [
  ['#1c1b4b', '#6a4a8f', '#ffd9a0', '#120f30', '#fff3df'],
  ['#ff9a76', '#ffd3a5', '#fff4d6', '#2f6d74', '#3a1d2e'],
  ['#2f7f86', '#9fd3c0', '#fff0c2', '#1d4a50', '#fffaf0'],
  ['#f4b942', '#ffe0a3', '#e5573f', '#7a3b2e', '#4a1f1a'],
  ['#3b2c66', '#d9708a', '#ffe7c2', '#24183f', '#ffeede'],
  ['#7fb2e5', '#e3f1ff', '#ffffff', '#4f7f52', '#1d3a4d'],
  ['#20302c', '#4f7a5c', '#f3e9a9', '#14211c', '#f5f0d8'],
  ['#e9e4da', '#bdb7ad', '#ffffff', '#3a3a40', '#1f1f24'],
] as const;

/** Objects in the foreground. Their origin is on the ground, and they are about 120 wide. */
const THINGS = [
  // A house with a lit window.
  '<path d="M-60 0v-70l60-50 60 50V0z"/><path class="lit" d="M-16-62h32v32h-32z"/>',
  // A lighthouse.
  '<path d="M-26 0l10-150h32L26 0z"/><path class="lit" d="M-14-176h28v24h-28z"/><path d="M-20-176L0-204l20 28z"/>',
  // A boat.
  '<path d="M-70-34H70L46 0h-92z"/><path class="lit" d="M-6-150v104h-54z"/><path class="lit" d="M6-130v84h44z"/>',
  // A tree.
  '<path d="M-8 0h16v-60H-8z"/><circle cy="-104" r="56"/><circle class="lit" cx="20" cy="-118" r="9"/>',
  // A cup that is still warm.
  '<path d="M-50-80H50v40a40 40 0 0 1-40 40h-20a40 40 0 0 1-40-40z"/><path class="line" d="M50-64h14a16 16 0 0 1 0 36H50M-18-96q-12-18 0-34t0-34M14-96q-12-18 0-34t0-34"/>',
  // A train in the distance.
  '<path d="M-110-60H90a30 30 0 0 1 30 30V0h-230z"/><path class="lit" d="M-92-46h34v22h-34zM-42-46H-8v22h-34zM8-46h34v22H8z"/>',
] as const;

/** Draws a poster for titles that have no painted one. The same title always gets the same poster. */
export function drawPoster({ id, title }: Pick<CatalogTitle, 'id' | 'title'>): string {
  const [top, bottom, light, land, words] = PALETTES[id % PALETTES.length] ?? PALETTES[0];
  const thing = THINGS[(id + Math.floor(id / 24)) % THINGS.length];
  const hill = 30 + ((id * 37) % 70);
  const moon = 90 + ((id * 53) % 220);
  const text = titleLines(title, 13)
    .map((line, index) => `<tspan x="200" y="${72 + index * 44}">${escapeText(line)}</tspan>`)
    .join('');
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 600">
<style>.lit{fill:${light}}.line{fill:none;stroke:${land};stroke-width:9;stroke-linecap:round}</style>
<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${top}"/><stop offset=".8" stop-color="${bottom}"/></linearGradient></defs>
<path fill="url(#sky)" d="M0 0h400v600H0z"/>
<circle cx="${moon}" cy="${290 - hill}" r="${44 + (id % 5) * 8}" fill="${light}" opacity=".9"/>
<path fill="${land}" opacity=".45" d="M0 ${440 - hill}q120-90 220-10t180-20v200H0z"/>
<path fill="${land}" d="M0 500q150-${hill} 400-14v120H0z"/>
<g fill="${land}" transform="translate(${130 + ((id * 29) % 140)} 506) scale(1.15)">${thing}</g>
<text fill="${words}" font-family="Georgia, serif" font-weight="700" font-size="42" text-anchor="middle">${text}</text>
</svg>`;
}
