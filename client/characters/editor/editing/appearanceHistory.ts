import type { CharacterAppearance } from '#contract/people/character.ts';
import { APPEARANCE_CODE_FIELDS } from '#rules/appearance/appearanceCode.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';

const MAX_UNDO_STEPS = 50;
/** Changes from drawing, sliding or typing are undone together if the pauses between them are shorter than this. */
const PAUSE_MS = 1_000;

export type AppearanceChange = Partial<CharacterAppearance>;

/** The appearance being edited, with its earlier versions and those that were undone. */
export type AppearanceHistory = {
  readonly appearance: CharacterAppearance;
  /** Earlier versions, newest last. */
  readonly past: readonly CharacterAppearance[];
  /** Undone versions. The next one to redo is first. */
  readonly future: readonly CharacterAppearance[];
  /** The change in progress. Further changes to the same field join it. */
  readonly flow: { readonly field: string; readonly at: number } | null;
};

export const isSameAppearance = (one: CharacterAppearance, other: CharacterAppearance): boolean =>
  APPEARANCE_CODE_FIELDS.every(field => one[field] === other[field]);

/**
 * Changes the appearance. Returns the same history if this makes no difference. `flowsAt` is the current time, for changes
 * that come in many small steps, such as a slider's.
 */
export function changeAppearance(
  history: AppearanceHistory,
  change: AppearanceChange,
  flowsAt?: number,
): AppearanceHistory {
  const appearance = normalizeAppearance({ ...history.appearance, ...change });
  if (isSameAppearance(appearance, history.appearance)) return history;
  const field = Object.keys(change).join();
  const isMore =
    flowsAt !== undefined && history.flow?.field === field && flowsAt - history.flow.at < PAUSE_MS;
  return {
    appearance,
    past: isMore ? history.past : [...history.past, history.appearance].slice(-MAX_UNDO_STEPS),
    future: [],
    flow: flowsAt === undefined ? null : { field, at: flowsAt },
  };
}

export function undoAppearance(history: AppearanceHistory): AppearanceHistory {
  const appearance = history.past.at(-1);
  if (!appearance) return history;
  return {
    appearance,
    past: history.past.slice(0, -1),
    future: [history.appearance, ...history.future],
    flow: null,
  };
}

export function redoAppearance(history: AppearanceHistory): AppearanceHistory {
  const [appearance, ...future] = history.future;
  return appearance
    ? { appearance, past: [...history.past, history.appearance], future, flow: null }
    : history;
}
