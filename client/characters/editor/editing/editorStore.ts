import { create } from 'zustand';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { latestOnly } from '#core/async.ts';
import { changedFields } from '#core/changedFields.ts';
import { api } from '#core/requests/api.ts';
import { failureText } from '#core/requests/failure.ts';
import { savesOver } from '#core/requests/savesOver.ts';
import { hear, raise } from '#core/windowEvents.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import {
  changeLook,
  isSameLook,
  type LookChange,
  type LookHistory,
  redoLook,
  undoLook,
} from './lookHistory.ts';

type EditorState = {
  /** Null until the saved look is here. */
  readonly history: LookHistory | null;
  /** Counts the steps that were made, not those undone. */
  readonly changes: number;
  /** As the server has it. */
  readonly saved: CharacterAppearance | null;
  /** Shown on the stage in place of the edited look, while a choice is pointed at. */
  readonly tried: CharacterAppearance | null;
  readonly loadError: string;
  readonly saveError: string;
  readonly isSaving: boolean;
  /** Stands in the foot until the next change. */
  readonly notice: string;
};

const saveLook = savesOver(
  async () => normalizeAppearance(await api.character()),
  async whole => normalizeAppearance(await api.saveCharacter(whole)),
);

/** The look as it is saved now, with what was changed since an older one laid over it. */
const rebased = (saved: CharacterAppearance, look: CharacterAppearance, since: CharacterAppearance) =>
  normalizeAppearance({ ...saved, ...changedFields(look, since) });

/** One character being edited. */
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
  const beginLoad = latestOnly();

  const step = (move: (history: LookHistory) => LookHistory) => {
    const { history } = getState();
    if (history) setState({ history: move(history), tried: null, notice: '' });
  };
  return {
    useEditorState,

    /** Shows what the server has. Unsaved changes stay above it, and can still be discarded for it. */
    async load(): Promise<void> {
      const isLatest = beginLoad();
      setState({ loadError: '' });
      try {
        const look = normalizeAppearance(await api.character());
        if (!isLatest()) return;
        const { history, saved } = getState();
        const { past = [], future = [] } = history ?? {};
        const edited = history && saved ? rebased(look, history.look, saved) : look;
        setState({ saved: look, history: { look: edited, past, future, flow: null } });
      } catch (error) {
        if (isLatest()) setState({ loadError: failureText(error, 'Could not load your character.') });
      }
    },

    /** Every change goes through here. One that `flows` comes in many small ones, which are undone together. */
    change(change: LookChange, flows = false): void {
      const { history, changes } = getState();
      const changed = history && changeLook(history, change, flows ? performance.now() : undefined);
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
    undo: () => step(undoLook),
    redo: () => step(redoLook),
    /** A step like any other: what was discarded by mistake can be brought back. */
    discard(): void {
      const { history, saved } = getState();
      if (history && saved) setState({ history: changeLook(history, saved), notice: '', saveError: '' });
    },
    tryOn: (tried: CharacterAppearance | null) => setState({ tried }),
    notify: (notice: string) => setState({ notice }),

    async save(): Promise<void> {
      const { history, saved: before, isSaving } = getState();
      if (!history || !before || isSaving) return;
      const { look } = history;
      setState({ isSaving: true, saveError: '', notice: '' });
      try {
        const saved = await saveLook(() => changedFields(look, before));
        // What was asked for before may answer with the look of before.
        beginLoad();
        const now = getState().history ?? history;
        setState({
          saved,
          // What was changed meanwhile waits for the next time.
          history: { ...now, look: rebased(saved, now.look, look) },
          notice: isSameLook(now.look, look) ? 'Character saved to your account.' : '',
        });
        raise('quorvel:character-saved', saved);
      } catch (error) {
        setState({ saveError: failureText(error, 'Could not save your character.') });
      } finally {
        setState({ isSaving: false });
      }
    },
  };
}

export type EditorStore = ReturnType<typeof createEditorStore>;

let opened: EditorStore | undefined;

/**
 * The character that is edited in the settings. What is unsaved waits here for the next opening, with every step that can be
 * undone. The page ends with its user, and this with it.
 */
export function openedEditor(): EditorStore {
  if (opened) return opened;
  const store = createEditorStore();
  // Another window has saved one, or this one.
  hear('quorvel:character-refresh', () => void store.load());
  opened = store;
  return store;
}

export const isDirty = ({ history, saved }: EditorState): boolean =>
  history !== null && saved !== null && !isSameLook(history.look, saved);
