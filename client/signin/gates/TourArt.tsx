/*
 * Draws the tour's pictures as inline SVG, styled through classes. They share a coordinate space
 * of 280 by 170, and later shapes cover earlier ones, so the order of elements matters. The
 * character and call pictures reuse one drawing of a person, placed by its feet. The drawings are
 * hidden from screen readers, but the name below the character is ordinary text.
 */
import { MicOff, PhoneOff, Video } from 'lucide-react';
import type { ReactNode } from 'react';
import styles from './tour.module.css';

/**
 * Positions inside refer to the `viewBox`, not to pixels on the screen, so the picture can be
 * resized without moving its parts.
 */
const Picture = ({ children }: { children: ReactNode }) => (
  <svg viewBox="0 0 280 170" className={styles.art} aria-hidden="true">
    {children}
  </svg>
);

/** A small round person. `x` and `y` are the point between the feet. */
const Person = ({ x, y, scale = 1 }: { x: number; y: number; scale?: number }) => (
  <g transform={`translate(${x} ${y}) scale(${scale})`}>
    <path className={styles.deep} d="M-15-26h12V-4h-12zM3-26h12V-4H3z" />
    <path className={styles.pale} d="M-19-3a8 6 0 0 1 16 0v3h-16zM3-3a8 6 0 0 1 16 0v3H3z" />
    <path className={styles.lamp} d="M-16-66h32l7 34a8 8 0 0 1-8 10h-30a8 8 0 0 1-8-10z" />
    <path className={styles.lamp} d="M-17-62l-13 22a5 5 0 0 0 9 5l10-17zM17-62l13 22a5 5 0 0 1-9 5L11-52z" />
    <circle className={styles.skin} cy="-88" r="29" />
    <path className={styles.deep} d="M-29-90a29 29 0 0 1 58 0c-9-1-15-5-19-11-8 8-22 12-39 11z" />
    <circle className={styles.deep} cx="-10" cy="-83" r="3" />
    <circle className={styles.deep} cx="10" cy="-83" r="3" />
    <path className={styles.smile} d="M-6-74a7 7 0 0 0 12 0" />
  </g>
);

/**
 * The head reaches 117 units above the feet. At scale 1.22 that is about 143, so with the feet at
 * 154 the top lies near 11, just inside the picture. The name stands outside the SVG, because
 * `aria-hidden` would hide it there.
 */
export const TourCharacterArt = ({ name }: { name: string }) => (
  <figure className={styles.character}>
    <Picture>
      <ellipse className={styles.wash} cx="140" cy="152" rx="92" ry="14" />
      <Person x={140} y={154} scale={1.22} />
    </Picture>
    <figcaption className="heading truncate">{name}</figcaption>
  </figure>
);

/**
 * The feet are at 164, far below the tiles' lower edge at 108, so the clip path leaves only the
 * head and upper body, as in a video call. The ring comes after the clipped group so that the
 * people don't cover it.
 */
export const TourCallArt = () => (
  <Picture>
    <clipPath id="tour-tiles">
      <rect x="18" y="12" width="116" height="96" rx="14" />
      <rect x="146" y="12" width="116" height="96" rx="14" />
    </clipPath>
    <g clipPath="url(#tour-tiles)">
      <path className={styles.wash} d="M18 12h116v96H18z" />
      <path className={styles.panel} d="M146 12h116v96H146z" />
      <Person x={76} y={164} scale={1.05} />
      <Person x={204} y={164} scale={1.05} />
    </g>
    <rect className={styles.ring} x="18" y="12" width="116" height="96" rx="14" />
    <CallButton x={98}>
      <MicOff x={89} y={131} width={18} height={18} />
    </CallButton>
    <CallButton x={140}>
      <Video x={131} y={131} width={18} height={18} />
    </CallButton>
    <CallButton x={182} isEnd>
      <PhoneOff x={173} y={131} width={18} height={18} />
    </CallButton>
  </Picture>
);

/**
 * Draws only the circle. The caller must centre the icon itself: for `x` 98 and an 18 wide icon,
 * that is 98 - 9 = 89 across and 140 - 9 = 131 down.
 */
const CallButton = ({ x, isEnd, children }: { x: number; isEnd?: boolean; children: ReactNode }) => (
  <g className={isEnd ? styles.end : styles.call}>
    <circle cx={x} cy="140" r="17" />
    {children}
  </g>
);

/**
 * Each entry is x, y and width. The y value is also the React key, so it must be different in each
 * entry.
 */
const LINES = [
  [88, 40, 150],
  [88, 58, 118],
  [88, 90, 136],
  [88, 108, 84],
] as const;

/**
 * The two panels come before the shapes that lie on them, or they would cover them.
 */
export const TourServersArt = () => (
  <Picture>
    <rect className={styles.panel} x="18" y="10" width="44" height="150" rx="14" />
    <rect className={styles.lamp} x="27" y="20" width="26" height="26" rx="8" />
    <rect className={styles.skin} x="27" y="54" width="26" height="26" rx="8" />
    <rect className={styles.deep} x="27" y="88" width="26" height="26" rx="8" />
    <rect className={styles.panel} x="70" y="10" width="192" height="150" rx="14" />
    <rect className={styles.lamp} x="88" y="24" width="62" height="8" rx="4" />
    {LINES.map(([x, y, width]) => (
      <rect key={y} className={styles.line} x={x} y={y} width={width} height="8" rx="4" />
    ))}
    <rect className={styles.wash} x="82" y="128" width="168" height="22" rx="9" />
  </Picture>
);
