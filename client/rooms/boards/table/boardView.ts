import { Group, type Ray } from 'three';
import type { GameId, GameMove, PlayerIndex } from '#contract/places/tableGames.ts';
import type { GameInPlay } from '#rules/tablegames/gameInPlay.ts';
import { createMeshCache, type MeshCache } from './meshCache.ts';
import { type Pick, pickAt } from './picking.ts';
import { createPieceSet, type PlacedPiece } from './pieceSet.ts';
import { createTurnLamp, type LampEdge } from './turnLamp.ts';

/** A game's board on the felt of a table: metres, y up from the felt, player 0 on the +z side. */
export type BoardView = {
  readonly game: GameId;
  readonly group: Group;
  /** Shows the game, to its player or, with null, to a spectator. */
  sync(view: GameInPlay | null, seat: PlayerIndex | null): void;
  /** Takes a click. Gives the move that it made, if it made one. */
  click(ray: Ray): GameMove | null;
  /** Whether a click there would select or move. */
  hover(ray: Ray): boolean;
  clearSelection(): void;
  /** Whose turn it is, and the share of the time that is left. */
  showTurn(player: PlayerIndex | null, left: number): void;
  dispose(): void;
};

/** What a click changes: what is selected from now on, or the move that it makes. */
export type Clicked<Selection> = { readonly sel: Selection | null; readonly move: GameMove | null };
export const NOTHING_CLICKED = { sel: null, move: null } as const;

/** What a board needs to know of its game. */
export type BoardDescription<State, Selection> = {
  /** The state of this board's game; null for another game. */
  stateOf(view: GameInPlay): State | null;
  readonly lampEdge: LampEdge;
  build(cache: MeshCache, board: Group): void;
  pieces(state: State, seat: PlayerIndex | null, selection: Selection | null): readonly PlacedPiece[];
  /** What lies on the board besides: the last move, and where the selected piece can go. */
  draw(
    cache: MeshCache,
    marks: Group,
    state: State,
    seat: PlayerIndex | null,
    selection: Selection | null,
  ): void;
  click(state: State, seat: PlayerIndex, selection: Selection | null, pick: Pick | null): Clicked<Selection>;
};

export function createBoardView<State, Selection>(
  game: GameId,
  description: BoardDescription<State, Selection>,
): BoardView {
  const cache = createMeshCache();
  const [group, board, marks, standing] = [new Group(), new Group(), new Group(), new Group()];
  const lamp = createTurnLamp(cache, description.lampEdge);
  description.build(cache, board);
  group.add(board, marks, standing, lamp.group);
  const pieces = createPieceSet(standing, cache);

  let state: State | null = null;
  let seat: PlayerIndex | null = null;
  let selection: Selection | null = null;

  function redraw(): void {
    marks.clear();
    if (state === null) return;
    pieces.show(description.pieces(state, seat, selection));
    description.draw(cache, marks, state, seat, selection);
  }
  function clickAt(ray: Ray): Clicked<Selection> {
    if (state === null || seat === null) return NOTHING_CLICKED;
    return description.click(state, seat, selection, pickAt(group, ray));
  }

  return {
    game,
    group,
    sync(view, nowSeat) {
      const nowState = view && description.stateOf(view);
      if (nowState !== state || nowSeat !== seat) selection = null;
      state = nowState;
      seat = nowSeat;
      redraw();
    },
    click(ray) {
      if (state === null || seat === null) return null;
      const { sel, move } = clickAt(ray);
      selection = move ? null : sel;
      redraw();
      return move;
    },
    hover(ray) {
      const { sel, move } = clickAt(ray);
      return sel !== null || move !== null;
    },
    clearSelection() {
      if (selection === null) return;
      selection = null;
      redraw();
    },
    showTurn: lamp.show,
    dispose() {
      pieces.dispose();
      for (const part of [board, marks, standing, lamp.group]) part.clear();
      cache.dispose();
    },
  };
}
