import { create } from 'zustand';

type GameDetailsState = {
  /** The name of the game whose details are on screen. */
  readonly game: string | null;
  /** Who comes from the store knows the game's Steam app id and picture. */
  open(game: string, appId?: number, image?: string): void;
  close(): void;
};

type RememberGameArt = (game: string, appId: number, image: string | null) => void;

let rememberGameArt: RememberGameArt = () => undefined;

/** The cache of game pictures registers itself here when it loads: it is no part of the page's start. */
export function registerGameArt(remember: RememberGameArt): void {
  rememberGameArt = remember;
}

/** The game details sheet is open while there is a game. */
export const useGameDetails = create<GameDetailsState>()(set => ({
  game: null,
  open(game, appId, image) {
    if (appId !== undefined) rememberGameArt(game, appId, image ?? null);
    set({ game });
  },
  close: () => set({ game: null }),
}));
