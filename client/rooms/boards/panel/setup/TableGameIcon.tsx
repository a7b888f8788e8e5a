/*
 * Draws a small picture for each game as inline SVG. The pictures are built once, when the module
 * loads, and the component only looks one up by game id and puts it into a 26 by 24 view box.
 * Within a picture, later shapes cover earlier ones.
 */
import type { ReactNode } from 'react';
import type { GameId } from '#contract/places/tableGames.ts';
import { ChessDrawing } from '../../flat/ChessPicture.tsx';
import styles from './gameIcon.module.css';

type Tile = { readonly x: number; readonly y: number; readonly turn: number; readonly ink: string };

/**
 * x and y are the tile's middle, and also the point it is rotated around. A tile at 8, 12 spans
 * 2.5 to 13.5 across and 4.5 to 19.5 down before it is turned. The key is x, so tiles in one
 * picture need different x values.
 */
const tile = (face: string, { x, y, turn, ink }: Tile) => (
  <g key={x} transform={`rotate(${turn} ${x} ${y})`}>
    <rect x={x - 5.5} y={y - 7.5} width="11" height="15" rx="2.6" fill="#fbf2df" stroke="#b99f74" />
    <text x={x} y={y + 3.3} textAnchor="middle" fill={ink}>
      {face}
    </text>
  </g>
);

/**
 * y is the middle of the top face; the side reaches 6.6 further down. A stack must be listed from
 * the bottom up, so that each disc covers part of the one below.
 */
const disc = (y: number, color: string, edge: string) => (
  <g key={y} fill={color}>
    <path d={`M3 ${y}v2.6c0 2.2 4.5 4 10 4s10-1.8 10-4V${y}`} />
    <ellipse cx="13" cy={y} rx="10" ry="4" stroke={edge} />
  </g>
);

/**
 * The Record type makes the compiler reject a game id without a picture.
 */
const PICTURES: Readonly<Record<GameId, ReactNode>> = {
  okey: [
    tile('7', { x: 8, y: 12, turn: -8, ink: '#c62828' }),
    tile('8', { x: 18, y: 12, turn: 8, ink: '#1f5fbf' }),
  ],
  okey101: [
    tile('1', { x: 3.5, y: 13, turn: -9, ink: '#c62828' }),
    tile('1', { x: 22.5, y: 13, turn: 9, ink: '#1b1b1b' }),
    tile('0', { x: 13, y: 11, turn: 0, ink: '#1f5fbf' }),
  ],
  chess: (
    <g transform="translate(1 0) scale(.5)">
      <ChessDrawing piece="N" />
    </g>
  ),
  'turkish-draughts': [
    disc(16.5, '#3a2a20', '#c9a77a'),
    disc(11.5, '#fbf2df', '#b08f64'),
    disc(6.5, '#3a2a20', '#c9a77a'),
  ],
  draughts: (
    <g transform="rotate(45 13 12)">
      <rect x="4.5" y="3.5" width="17" height="17" rx="2" fill="#e6cfa3" />
      <path d="M9 4h4v16H9Zm8 0h4v16h-4Z" fill="#8a5a36" />
      <path d="M5 8h16v4H5Zm0 8h16v4H5Z" fill="#e6cfa3" />
      <path d="M5 8h4v4H5Zm8 0h4v4h-4ZM5 16h4v4H5Zm8 0h4v4h-4Z" fill="#8a5a36" />
    </g>
  ),
  backgammon: (
    <>
      <rect x="1" y="2" width="24" height="20" rx="3" fill="#d9c296" />
      <path d="M3 3.5h4.5L5.3 13ZM9 3.5h4.5L11.3 13Z" fill="#a63a2b" />
      <path d="M13 20.5h4.5L15.3 11ZM19 20.5h4.5L21.3 11Z" fill="#35524a" />
      <circle cx="19" cy="7" r="3.3" fill="#fbf2df" stroke="#8a6a4c" />
      <circle cx="7" cy="17" r="3.3" fill="#3a2a20" />
    </>
  ),
};

export const TableGameIcon = ({ game }: { game: GameId }) => (
  <svg className={styles.icon} viewBox="0 0 26 24" aria-hidden="true">
    {PICTURES[game]}
  </svg>
);
