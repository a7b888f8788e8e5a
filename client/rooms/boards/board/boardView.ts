import { Group, type Object3D, type Ray } from 'three';
import type { GameMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { createListeners } from '#core/listeners.ts';
import type { GameInPlay } from '#rules/tablegames/gameInPlay.ts';
import { createMeshCache, type MeshCache } from './meshCache.ts';
import { pickAt } from './picking.ts';
import { createPieceSet, type PlacedPiece } from './pieceSet.ts';
import { type BoardPick, type ClickResult, type Mark, type Marks, NO_CHANGE, NO_MARKS } from './play.ts';
import { createTurnLamp, type LampEdge } from './turnLamp.ts';

/** The 3D board of a game, on the felt of a table. In metres, with y up from the felt, and player 0 on the +z side. */
export type BoardView = {
  readonly group: Group;
  /** Shows the current game to the player in `seat`, or to a spectator if that is null. */
  sync(view: GameInPlay | null, seat: PlayerIndex | null): void;
  /** Returns the move, if the click made one. */
  click(ray: Ray): GameMove | null;
  /** Returns true if a click with this ray would select or move a piece. */
  hover(ray: Ray): boolean;
  /** Same as `click`, but with a part of the board instead of a ray. */
  choose(pick: BoardPick): GameMove | null;
  /** Highlights the part of the board that has the keyboard focus. */
  point(pick: BoardPick | null): void;
  /** Returns false if nothing was selected. */
  clearSelection(): boolean;
  /** Returns the marks on the board, as the same object until they change. */
  marks(): Marks;
  /** Calls back when the marks change. Returns a function that unsubscribes. */
  onMarks(callback: () => void): () => void;
  /** Shows whose turn it is, and the remaining share of their time, from 1 to 0. */
  showTurn(player: PlayerIndex | null, left: number): void;
  dispose(): void;
};

/** How a game is shown and played on its board. Only the player whose turn it is can select something. */
type BoardDescription<State, Selection> = {
  /** Returns null if another game is being played. */
  getState(view: GameInPlay): State | null;
  readonly lampEdge: LampEdge;
  build(cache: MeshCache, board: Group): void;
  /** `pointed` is the part of the board with the keyboard focus. */
  pieces(state: State, selection: Selection | null, pointed: BoardPick | null): readonly PlacedPiece[];
  marks(state: State, selection: Selection | null): Marks;
  drawMark(cache: MeshCache, mark: Mark | 'pointed', pick: BoardPick, state: State): readonly Object3D[];
  click(
    state: State,
    seat: PlayerIndex,
    selection: Selection | null,
    pick: BoardPick | null,
  ): ClickResult<Selection>;
};

export function createBoardView<State, Selection>(
  description: BoardDescription<State, Selection>,
): BoardView {
  const cache = createMeshCache();
  const [group, board, drawnMarks, standing] = [new Group(), new Group(), new Group(), new Group()];
  const lamp = createTurnLamp(cache, description.lampEdge);
  description.build(cache, board);
  group.add(board, drawnMarks, standing, lamp.group);
  const pieces = createPieceSet(standing, cache);
  const subscribers = createListeners();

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
    subscribers.emit();
  }
  function getClickResult(pick: BoardPick | null): ClickResult<Selection> {
    return state === null || seat === null ? NO_CHANGE : description.click(state, seat, selection, pick);
  }
  function choose(pick: BoardPick | null): GameMove | null {
    if (state === null || seat === null) return null;
    const { sel, move } = getClickResult(pick);
    selection = move ? null : sel;
    redraw();
    return move;
  }

  return {
    group,
    sync(view, nowSeat) {
      const nowState = view && description.getState(view);
      if (nowState !== state || nowSeat !== seat) selection = null;
      state = nowState;
      seat = nowSeat;
      redraw();
    },
    click: ray => (seat === null ? null : choose(pickAt(group, ray))),
    hover(ray) {
      if (seat === null) return false;
      const { sel, move } = getClickResult(pickAt(group, ray));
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
