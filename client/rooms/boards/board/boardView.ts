import { Group, type Object3D, type Ray } from 'three';
import type { GameId, GameMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { listeners } from '#core/listeners.ts';
import type { GameInPlay } from '#rules/tablegames/gameInPlay.ts';
import { createMeshCache, type MeshCache } from './meshCache.ts';
import { pickAt } from './picking.ts';
import { createPieceSet, type PlacedPiece } from './pieceSet.ts';
import { type BoardPick, type Clicked, type Mark, type Marks, NO_MARKS, NOTHING_CLICKED } from './play.ts';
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
  /** Does what a click on that part of the board does. */
  choose(pick: BoardPick): GameMove | null;
  /** Shows which part of the board the keyboard is on. */
  point(pick: BoardPick | null): void;
  /** Gives whether anything was selected. */
  clearSelection(): boolean;
  /** What is to be seen of the board's parts. The same until it changes. */
  marks(): Marks;
  /** Calls back after each change of the marks; gives the way to stop. */
  onMarks(callback: () => void): () => void;
  /** Whose turn it is, and the share of the time that is left. */
  showTurn(player: PlayerIndex | null, left: number): void;
  dispose(): void;
};

/** What a board needs to know of its game. Only the player on turn has something selected. */
type BoardDescription<State, Selection> = {
  /** The state of this board's game; null for another game. */
  stateOf(view: GameInPlay): State | null;
  readonly lampEdge: LampEdge;
  build(cache: MeshCache, board: Group): void;
  /** With the part that the keyboard is on. */
  pieces(state: State, selection: Selection | null, pointed: BoardPick | null): readonly PlacedPiece[];
  marks(state: State, selection: Selection | null): Marks;
  drawMark(cache: MeshCache, mark: Mark | 'pointed', pick: BoardPick, state: State): readonly Object3D[];
  click(
    state: State,
    seat: PlayerIndex,
    selection: Selection | null,
    pick: BoardPick | null,
  ): Clicked<Selection>;
};

export function createBoardView<State, Selection>(
  game: GameId,
  description: BoardDescription<State, Selection>,
): BoardView {
  const cache = createMeshCache();
  const [group, board, drawnMarks, standing] = [new Group(), new Group(), new Group(), new Group()];
  const lamp = createTurnLamp(cache, description.lampEdge);
  description.build(cache, board);
  group.add(board, drawnMarks, standing, lamp.group);
  const pieces = createPieceSet(standing, cache);
  const subscribers = listeners();

  let state: State | null = null;
  let seat: PlayerIndex | null = null;
  let selection: Selection | null = null;
  let marks = NO_MARKS;
  let pointed: BoardPick | null = null;

  function drawMarks(): void {
    drawnMarks.clear();
    if (state === null) return;
    const shown = state;
    const draw = (pick: BoardPick, mark: Mark | 'pointed') => {
      for (const shape of description.drawMark(cache, mark, pick, shown)) drawnMarks.add(shape);
    };
    for (const [pick, here] of marks) for (const mark of here) draw(pick, mark);
    if (pointed !== null) draw(pointed, 'pointed');
  }
  function redraw(): void {
    marks = state === null ? NO_MARKS : description.marks(state, selection);
    if (state !== null) pieces.show(description.pieces(state, selection, pointed));
    drawMarks();
    subscribers.call();
  }
  function clickOn(pick: BoardPick | null): Clicked<Selection> {
    return state === null || seat === null
      ? NOTHING_CLICKED
      : description.click(state, seat, selection, pick);
  }
  function choose(pick: BoardPick | null): GameMove | null {
    if (state === null || seat === null) return null;
    const { sel, move } = clickOn(pick);
    selection = move ? null : sel;
    redraw();
    return move;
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
    click: ray => (seat === null ? null : choose(pickAt(group, ray))),
    hover(ray) {
      if (seat === null) return false;
      const { sel, move } = clickOn(pickAt(group, ray));
      return sel !== null || move !== null;
    },
    choose,
    point(pick) {
      if (pointed === pick) return;
      pointed = pick;
      redraw();
    },
    clearSelection() {
      if (selection === null) return false;
      selection = null;
      redraw();
      return true;
    },
    marks: () => marks,
    onMarks: subscribers.add,
    showTurn: lamp.show,
    dispose() {
      pieces.dispose();
      for (const part of [board, drawnMarks, standing, lamp.group]) part.clear();
      cache.dispose();
    },
  };
}
