import { create } from 'zustand';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { latestOnly, once } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { together } from '#core/listeners.ts';
import { tellLateFailure } from '#core/notifications/news.ts';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { changedFields } from '#core/records/changedFields.ts';
import { api } from '#core/requests/api.ts';
import { failureText } from '#core/requests/failure.ts';
import { savesOver } from '#core/requests/savesOver.ts';
import { askBeforeSignOut } from '#core/session/askBeforeSignOut.ts';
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

/** The look as it is saved now, with what was changed since an older one laid over it, in every step. */
function rebased(history: LookHistory, since: CharacterAppearance, saved: CharacterAppearance): LookHistory {
  const onto = (look: CharacterAppearance) =>
    normalizeAppearance({ ...saved, ...changedFields(look, since) });
  const { look, past, future } = history;
  return { look: onto(look), past: past.map(onto), future: future.map(onto), flow: null };
}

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
  let isLeft = false;

  const step = (move: (history: LookHistory) => LookHistory) => {
    const { history } = getState();
    if (history) setState({ history: move(history), tried: null, notice: '' });
  };

  /** Shows what the server has. Unsaved changes stay above it, and can still be discarded for it. */
  async function load(): Promise<void> {
    const isLatest = beginLoad();
    setState({ loadError: '' });
    try {
      const look = normalizeAppearance(await api.character());
      if (!isLatest()) return;
      const { history, saved } = getState();
      const fresh = { look, past: [], future: [], flow: null };
      setState({ saved: look, history: history && saved ? rebased(history, saved, look) : fresh });
    } catch (error) {
      if (isLatest()) setState({ loadError: failureText(error, 'Could not load your character.') });
    }
  }
  return {
    useEditorState,
    load,

    /** Begins an opening. Gives its end, with which goes what one tries on, and what was said. */
    open(): () => void {
      const leave = () => {
        isLeft = true;
      };
      const forget = () => setState({ tried: null, notice: '', saveError: '' });
      const reload = () => void load();
      isLeft = false;
      // A save may have ended since the last opening.
      forget();
      reload();
      // Another window or device has saved one, or may have.
      return together([
        hear('quorvel:character-refresh', reload),
        subscribeMissed(reload),
        askBeforeUnload(() => isDirty(getState())),
        forget,
        leave,
      ]);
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
        raise('quorvel:character-saved', await saveLook(() => changedFields(look, before)));
        // What was changed meanwhile waits for the next time. Whatever was loaded meanwhile may know of more.
        if (getState().saved === before) setState({ saved: look });
        await load();
        if (!isDirty(getState())) setState({ notice: 'Character saved to your account.' });
      } catch (error) {
        const saveError = failureText(error, 'Could not save your character.');
        if (isLeft) tellLateFailure('Saving your character', error, saveError);
        else setState({ saveError });
      } finally {
        setState({ isSaving: false });
      }
    },
  };
}

export type EditorStore = ReturnType<typeof createEditorStore>;

/**
 * The character that is edited in the settings. Dressing takes time: what is unsaved waits here for the next opening, with
 * every step that can be undone. The page ends with its user, and this with it.
 */
export const settingsEditor = once(() => {
  const store = createEditorStore();
  askBeforeSignOut(() => isDirty(store.useEditorState.getState()));
  return store;
});

export const isDirty = ({ history, saved }: EditorState): boolean =>
  history !== null && saved !== null && !isSameLook(history.look, saved);
