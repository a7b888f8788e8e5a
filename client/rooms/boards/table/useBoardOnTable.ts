/*
 * Creates the 3D board for the game at the user's table, places it in the lounge scene and keeps
 * it in step with the table's replica. One effect owns the board from creation to disposal and
 * hides the table's decor meanwhile. It stores the board in state, so the effects that sync the
 * pieces, clear the selection and show the turn run again once there is a board. Pointer rays
 * travel the other way, from the scene through `point` to the board, and a resulting move goes to
 * `onMove`.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import type { Ray } from 'three';
import type { GameMove } from '#contract/places/tableGames.ts';
import type { LoungeScene } from '../../scene/loungeScene.ts';
import { getTableDecorName } from '../../themes/kit/tableDecor.ts';
import type { BoardView } from '../board/boardView.ts';
import { boardViewFor } from '../boardViewFor.ts';
import type { SeatedTable } from './useSeatedTable.ts';

type BoardScene = Pick<LoungeScene, 'addObject' | 'removeObject' | 'setNamedVisible' | 'setTablePointer'>;

type BoardOptions = {
  readonly scene: BoardScene;
  readonly seated: SeatedTable;
  onMove(move: GameMove): void;
};

/** Shows the 3D board of the current game on its table. Returns null for games with tiles, and if there is no game. */
export function useBoardOnTable({ scene, seated, onMove }: BoardOptions): BoardView | null {
  const { tableId, place, replica, view, serverNow } = seated;
  const [board, setBoard] = useState<BoardView | null>(null);
  const table = replica?.table;
  const game = view?.game ?? null;
  const seed = table?.seed;
  const { centre, feltY, roomSeats } = place;
  // Without a first player the index is -1, which finds no seat, so the board faces a point one
  // unit towards negative z.
  const [frontX, frontZ] = roomSeats[table?.playerSeats[0] ?? -1] ?? [centre.x, centre.z - 1];
  // Rotation that turns the board's positive z side to that seat: a seat straight along positive x
  // gives atan2(1, 0), a quarter turn.
  const heading = Math.atan2(frontX - centre.x, frontZ - centre.z);
  const { x, z } = centre;

  // As an effect event this reads the newest `replica` and `onMove`, so the board needn't be
  // rebuilt when they change.
  const point = useEffectEvent((laid: BoardView, ray: Ray, kind: 'click' | 'hover'): boolean => {
    if (!replica?.myTurn) return false;
    if (kind === 'hover') return laid.hover(ray);
    const move = laid.click(ray);
    if (move) onMove(move);
    return true;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new seed means a new game
  useEffect(() => {
    const laid = game && boardViewFor(game);
    if (!laid) return;
    laid.group.position.set(x, feltY, z);
    laid.group.rotation.y = heading;
    scene.addObject(laid.group);
    scene.setNamedVisible(getTableDecorName(tableId), false);
    scene.setTablePointer((ray, kind) => point(laid, ray, kind));
    setBoard(laid);
    // Runs before the next board is built and on unmount, so the old board doesn't stay on the
    // table.
    return () => {
      setBoard(null);
      scene.setTablePointer(null);
      scene.setNamedVisible(getTableDecorName(tableId), true);
      scene.removeObject(laid.group);
      laid.dispose();
    };
  }, [scene, tableId, x, feltY, z, heading, game, seed]);

  const player = replica?.myPlayerIndex ?? null;
  const turn = replica?.turn ?? null;
  // `view` stays the same object until a move is made, so the regular updates of `seated` don't
  // sync the pieces again.
  useEffect(() => board?.sync(view, player), [board, view, player]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a game can end without a move
  useEffect(() => void board?.clearSelection(), [board, turn]);
  // Share of the turn that is left: 12 seconds of a 30-second turn give 12000 / 30000 = 0.4. After
  // the deadline it is negative, hence the limits below.
  const timeLeft = ((replica?.deadline() ?? 0) - serverNow) / ((table?.moveSeconds ?? 1) * 1000);
  useEffect(() => board?.showTurn(turn, Math.min(1, Math.max(0, timeLeft))), [board, turn, timeLeft]);
  return board;
}
