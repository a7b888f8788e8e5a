import { create } from 'zustand';

type GameDetailsState = {
  readonly game: string | null;
  /** Pass the Steam app id and the picture if the caller has them. */
  open(game: string, appId?: number, image?: string): void;
  close(): void;
};

type RememberGameArt = (game: string, appId: number, image: string | null) => void;

let rememberGameArt: RememberGameArt = () => undefined;

/** The cache of game pictures registers itself here when it loads, because it isn't part of the first download. */
export function registerGameArt(remember: RememberGameArt): void {
  rememberGameArt = remember;
}

/** The game details are on screen while `game` is set. */
export const useGameDetails = create<GameDetailsState>()(set => ({
  game: null,
  open(game, appId, image) {
    if (appId !== undefined) rememberGameArt(game, appId, image ?? null);
    set({ game });
  },
  close: () => set({ game: null }),
}));
