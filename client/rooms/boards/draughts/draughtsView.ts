/*
 * Connects both kinds of draughts to the shared board view. The two variants have the same pieces,
 * marks and board and differ in the function for legal moves, which is chosen once when the view
 * is created. From then on, a state gives the placed pieces, and a pick goes through
 * `draughtsBoardClick` with those moves.
 */
import type { Mesh } from 'three';
import { type DraughtsState, draughts, turkishDraughts } from '#rules/tablegames/draughts/draughtsRules.ts';
import { type DraughtsPiece, getOwner } from '#rules/tablegames/draughts/draughtsTurns.ts';
import { getColumn, getRow } from '#rules/tablegames/squareGrid.ts';
import type { Piece, Triple } from '#scene/pieces.ts';
import { BOARD_COLORS } from '../board/boardColors.ts';
import { type BoardView, createBoardView } from '../board/boardView.ts';
import type { MeshCache } from '../board/meshCache.ts';
import type { PlacedPiece } from '../board/pieceSet.ts';
import { flatRing, turned } from '../board/shapes.ts';
import { buildBoardGrid, getCellCentre, LAMP_EDGE, squareMark } from '../board/squareBoard.ts';
import {
  type DraughtsSelection,
  draughtsBoardClick,
  getDraughtsMarks,
  type LegalMovesFrom,
} from './draughtsPlay.ts';

const FOOT = 0.092;
/**
 * A disc is 0.022 high, and the heights of the rings and of the king's second disc are based on
 * that.
 */
const DISC = turned(
  [
    [0, 0],
    [0.06, 0],
    [0.066, 0.006],
    [0.066, 0.016],
    [0.06, 0.022],
    [0, 0.022],
  ],
  40,
);

type Paint = 'body' | 'groove' | 'gold';
const COLORS = [
  { body: BOARD_COLORS.ivory, groove: '#d8c8a8', gold: BOARD_COLORS.gold },
  { body: BOARD_COLORS.ebony, groove: '#241911', gold: BOARD_COLORS.gold },
] as const;

const MAN: readonly Piece<'ball', Paint>[] = [
  [DISC, 'body', [0, 0, 0]],
  [flatRing(0.046, 0.004, 40), 'groove', [0, 0.022, 0]],
];
/**
 * Two stacked discs with a gap of 0.002, so the top is at 0.024 + 0.022 = 0.046. The groove and
 * the gold crown sit on that height.
 */
const KING: readonly Piece<'ball', Paint>[] = [
  [DISC, 'body', [0, 0, 0]],
  [DISC, 'body', [0, 0.024, 0]],
  [flatRing(0.046, 0.004, 40), 'groove', [0, 0.046, 0]],
  [flatRing(0.03, 0.007, 36), 'gold', [0, 0.049, 0]],
  ...Array.from({ length: 5 }, (_, at): Piece<'ball', Paint> => {
    // Five balls, 72 degrees apart, on the same radius as the gold ring.
    const turn = (at / 5) * 2 * Math.PI;
    return ['ball', 'gold', [0.03 * Math.sin(turn), 0.055, 0.03 * Math.cos(turn)], [0.0085, 0.0085, 0.0085]];
  }),
];

function draughtsPieceMesh(cache: MeshCache, piece: DraughtsPiece): Mesh {
  // Even numbers are kings and odd numbers are men.
  const parts = piece % 2 === 0 ? KING : MAN;
  const colors = COLORS[getOwner(piece) === 0 ? 0 : 1];
  // The number stands for both owner and rank, so it is enough as a key for parts and colours.
  return cache.figure(String(piece), { parts, colors, roughness: 0.45 });
}

const getCentre = (square: number): Triple => getCellCentre(getColumn(square), getRow(square));

function pieces(state: DraughtsState, selection: DraughtsSelection | null): PlacedPiece[] {
  // All moves in a selection start on the same square, so the first one is enough. The piece stays
  // on that square while the player picks further steps, because the state does not change until
  // the move is played.
  const inHand = selection?.moves[0]?.path[0];
  // The squares between the start and the end of the last move. The path [58, 44, 30] gives the
  // centre of 44, and a move without stops gives an empty list. Only the piece that now stands on
  // the end square gets them as `via`.
  const stops = state.last?.path.slice(1, -1).map(getCentre);
  return state.board.flatMap((piece, square): PlacedPiece[] => {
    const player = getOwner(piece);
    // An empty square has no owner.
    if (player === null) return [];
    return [
      {
        spot: square,
        kind: String(piece),
        make: cache => draughtsPieceMesh(cache, piece),
        player,
        at: getCentre(square),
        via: square === state.last?.path.at(-1) ? stops : undefined,
        pick: square,
        isLifted: square === inHand,
        foot: FOOT,
      },
    ];
  });
}

/**
 * The keys are also the type of `game` below, so another variant needs just an entry here and in
 * `getState`.
 */
const LEGAL_MOVES: Readonly<Record<'draughts' | 'turkish-draughts', LegalMovesFrom>> = {
  draughts: draughts.legalMovesFrom,
  'turkish-draughts': turkishDraughts.legalMovesFrom,
};

export const createDraughtsView = (game: keyof typeof LEGAL_MOVES): BoardView =>
  createBoardView<DraughtsState, DraughtsSelection>({
    // Both variants are accepted whatever `game` is, so the view must be created for the variant
    // that it will show, or clicks would follow the other rules.
    getState: view => (view.game === 'draughts' || view.game === 'turkish-draughts' ? view.state : null),
    lampEdge: LAMP_EDGE,
    // Squares are numbered from the far side without a flip, unlike in chess: column 2 in row 7 is
    // square 58. `getCentre` uses the same order.
    build: (cache, board) => buildBoardGrid(cache, board, (column, row) => row * 8 + column),
    pieces,
    marks: getDraughtsMarks,
    drawMark: (cache, mark, pick) =>
      typeof pick === 'number' ? squareMark(cache, mark, getCentre(pick)) : [],
    click: draughtsBoardClick(LEGAL_MOVES[game]),
  });
