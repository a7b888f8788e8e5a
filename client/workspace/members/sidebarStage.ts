import type { CharacterAppearance } from '#contract/people/character.ts';

export type StagePerson = {
  readonly id: string;
  readonly displayName: string;
  readonly appearance: CharacterAppearance;
};

/** Up to three people as 3D figures. */
export type SidebarStage = {
  setPeople(people: readonly StagePerson[]): void;
  setPaused(paused: boolean): void;
  /** The first person, when nobody is named. */
  wave(userId?: string): void;
  dispose(): void;
};

/** Builds the scene in an element. A later failure of the scene goes to `onError`. */
export type CreateSidebarStage = (
  container: HTMLElement,
  onError: (message: string) => void,
) => Promise<SidebarStage>;

type Load = () => Promise<CreateSidebarStage>;

/**
 * Where the figures of the members panel come from, loaded on first use. Null until there are any: faces stand in their
 * place.
 */
export const loadSidebarStage = null as Load | null;
