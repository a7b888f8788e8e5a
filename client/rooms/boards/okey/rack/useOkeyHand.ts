import { useEffect, useState } from 'react';
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { OkeyInPlay } from '../okeyMoves.ts';
import { autoArrangeRack, moveRackTile, type Rack, rackSlots } from './okeyRack.ts';

type Tiles = readonly number[];

/** The order of the user's tiles on the rack, by game, deal and player. Kept until the page is closed. */
const RACK_MEMORY = new Map<string, Rack>();

/** Returns the user's tiles: those on the rack, in the user's order, and those staged as melds. */
export function useOkeyHand({ game, state }: OkeyInPlay, player: PlayerIndex | null) {
  const key = `${game} ${state.indicator} ${player}`;
  const hand = player === null ? [] : (state.hands[player] ?? []);
  const [groups, setGroups] = useState<readonly Tiles[]>([]);
  const [layout, setLayout] = useState<Rack>(() => RACK_MEMORY.get(key) ?? []);

  // Played tiles are also removed from the staged melds for good, because a joker may come back from the table.
  const staged = groups
    .map(group => group.filter(tile => hand.includes(tile)))
    .filter(group => group.length > 0);
  if (staged.flat().length !== groups.flat().length) setGroups(staged);
  const unstaged = hand.filter(tile => !staged.some(group => group.includes(tile)));
  const rack = rackSlots(layout, unstaged);
  // Saves the slots of new tiles, so that these tiles don't move when another one is played.
  if (rack.join() !== layout.join()) setLayout(rack);
  useEffect(() => {
    RACK_MEMORY.set(key, layout);
  }, [key, layout]);

  const unstage = (tile: number) => setGroups(staged.map(group => group.filter(other => other !== tile)));
  return {
    rack,
    staged,
    stage: (tiles: Tiles) => setGroups([...staged, tiles.filter(tile => unstaged.includes(tile))]),
    unstage,
    arrange: () => setLayout(autoArrangeRack(unstaged, state.joker)),
    /** Moves a tile on the rack to the slot where it was dropped. A staged tile goes back to the first gap instead. */
    place(tile: number, slot: number) {
      if (!unstaged.includes(tile)) unstage(tile);
      else setLayout(moveRackTile(rack, rack.indexOf(tile), slot));
    },
  };
}
