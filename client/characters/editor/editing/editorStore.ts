import { create } from 'zustand';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { createLatestCheck } from '#core/async.ts';
import { combineStops } from '#core/listeners.ts';
import { showLateFailure } from '#core/notifications/toastMessage.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { api } from '#core/requests/api.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import {
  type AppearanceChange,
  type AppearanceHistory,
  changeAppearance,
  isSameAppearance,
  redoAppearance,
  undoAppearance,
} from './appearanceHistory.ts';

const NOT_SAVED = 'Could not save your character.';

type EditorState = {
  /** Null until the saved appearance has loaded. */
  readonly history: AppearanceHistory | null;
  /** Number of undo steps added so far. Undo and redo don't count. */
  readonly changes: number;
  readonly saved: CharacterAppearance | null;
  /** Shown on the stage instead of the edited appearance, while the user points at a choice. */
  readonly tried: CharacterAppearance | null;
  readonly loadError: string;
  readonly saveError: string;
  readonly isSaving: boolean;
  /** Shown below the editor until the next change. */
  readonly notice: string;
};

export function createEditorStore() {
  const useEditorState = create<EditorState>()(() => ({
    history: null,
    changes: 0,
    saved: null,
    tried: null,
    loadError: '',
    saveError: '',
    isSaving: false,
    notice: '',
  }));
  const { getState, setState } = useEditorState;
  const startLoad = createLatestCheck();
  let isClosed = false;

  const step = (move: (history: AppearanceHistory) => AppearanceHistory) => {
    const { history } = getState();
    if (history) setState({ history: move(history), tried: null, notice: '' });
  };

  /** Loads the saved appearance. Unsaved changes stay, and can still be discarded. */
  async function load(): Promise<void> {
    const isLatest = startLoad();
    setState({ loadError: '' });
    try {
      const saved = normalizeAppearance(await api.character());
      if (!isLatest()) return;
      const { history } = getState();
      const fresh = { past: [], future: [], ...history, appearance: saved, flow: null };
      setState({ saved, history: isDirty(getState()) ? history : fresh });
    } catch (error) {
      if (isLatest()) setState({ loadError: getFailureText(error, 'Could not load your character.') });
    }
  }
  return {
    useEditorState,
    load,

    /** Call this when the editor opens. Call the returned function when it closes. */
    open(): () => void {
      const leave = () => {
        isClosed = true;
      };
      isClosed = false;
      void load();
      return combineStops([warnBeforeUnload(() => isDirty(getState())), leave]);
    },

    /** Makes a change. Set `flows` if it comes in many small steps, such as a slider's: they are undone together. */
    change(change: AppearanceChange, flows = false): void {
      const { history, changes } = getState();
      const changed = history && changeAppearance(history, change, flows ? performance.now() : undefined);
      if (!changed || changed === history) return;
      const isStep = changed.past !== history.past;
      setState({
        history: changed,
        changes: isStep ? changes + 1 : changes,
        tried: null,
        notice: '',
        saveError: '',
      });
    },
    undo: () => step(undoAppearance),
    redo: () => step(redoAppearance),
    /** Discards unsaved changes, as an undo step, in case the user did this by mistake. */
    discard(): void {
      const { history, saved } = getState();
      if (history && saved)
        setState({ history: changeAppearance(history, saved), notice: '', saveError: '' });
    },
    tryOn: (tried: CharacterAppearance | null) => setState({ tried }),
    notify: (notice: string) => setState({ notice }),

    async save(): Promise<void> {
      const { history, isSaving } = getState();
      if (!history || isSaving) return;
      setState({ isSaving: true, saveError: '', notice: '' });
      try {
        const saved = normalizeAppearance(await api.saveCharacter(history.appearance));
        // Ignores an appearance that was requested before this save.
        startLoad();
        setState({ saved, notice: 'Character saved to your account.' });
        emitWindowEvent('quorvel:character-saved', saved);
      } catch (error) {
        if (isClosed) showLateFailure(NOT_SAVED, error);
        else setState({ saveError: getFailureText(error, NOT_SAVED) });
      } finally {
        setState({ isSaving: false });
      }
    },
  };
}

export type EditorStore = ReturnType<typeof createEditorStore>;

export const isDirty = ({ history, saved }: EditorState): boolean =>
  history !== null && saved !== null && !isSameAppearance(history.appearance, saved);
