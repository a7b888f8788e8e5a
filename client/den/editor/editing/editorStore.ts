import { create } from 'zustand';
import type { DenItem, DenItemType, DenLayout, WallName } from '#contract/places/denLayout.ts';
import { boardsIn, pinsIn } from '#rules/den/photoBoards.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { CatalogTabId } from '../catalogue/catalogTabs.ts';
import { changeDen, type DenHistory, newHistory, redoDen, undoDen } from './denHistory.ts';
import { type Edited, replaceItem, type Selection } from './edit.ts';
import { placeItem } from './itemEdits.ts';
import { constrainWallEnd, drawWall, snapToGrid, type WallTool } from './wallEdits.ts';

/** What the next press on the plan does: put down a piece, or draw a wall from `start` on. */
export type PlanTool =
  | { readonly kind: 'place'; readonly type: DenItemType }
  | { readonly kind: WallTool; readonly start: FloorPoint | null };

type Edit = (
  den: DenLayout,
) => Edited | (Extract<Edited, { readonly den: DenLayout }> & { readonly tool: PlanTool });

export type DenEditorState = {
  readonly history: DenHistory;
  readonly selection: Selection | null;
  readonly tool: PlanTool | null;
  readonly tab: CatalogTabId;
  /** While there are words to search for, what they find stands in the tab's place. */
  readonly search: string;
  /** In the list of windows. */
  readonly windowIndex: number | null;
  readonly wallForWindows: WallName;
  /** Why the last edit could not be; empty after one that could. */
  readonly notice: string;
  /** An edit that would take down a board with photos, and has to be confirmed. */
  readonly atStake: { readonly photos: number; readonly edit: Edit } | null;
  readonly isUploading: boolean;
  readonly uploadError: string;
  /** What is changed now would be lost: the saved den takes the edited one's place. */
  readonly isSaving: boolean;
};

/** Whether the den cannot be changed just now. */
export const isBusy = ({ isUploading, isSaving }: DenEditorState): boolean => isUploading || isSaving;

/** How many photos go with the boards that an edit takes down. One that is taken off its board by hand is no surprise. */
function photosLost(before: DenLayout, after: DenLayout): number {
  if (boardsIn(after).length >= boardsIn(before).length) return 0;
  const kept = new Set(pinsIn(after).map(({ imageUrl }) => imageUrl));
  return pinsIn(before).filter(({ imageUrl }) => !kept.has(imageUrl)).length;
}

const NOTHING_SELECTED = { selection: null, tool: null, windowIndex: null, notice: '' } as const;

/**
 * One den being edited. `emit` is given every changed den, to show and save it. Edits are applied to the den of
 * this very moment, so that several in a row, or one after a long upload, never undo each other.
 */
export function createDenEditor(opened: DenLayout, emit: (den: DenLayout) => void) {
  const useDenEditorState = create<DenEditorState>()(() => ({
    history: newHistory(opened),
    selection: null,
    tool: null,
    tab: 'furniture',
    search: '',
    windowIndex: null,
    wallForWindows: 'S',
    notice: '',
    atStake: null,
    isUploading: false,
    uploadError: '',
    isSaving: false,
  }));
  const { getState, setState } = useDenEditorState;
  const openedText = JSON.stringify(opened);
  let isClosed = false;
  /** Comes back from outside a little later, when the den may have changed again. */
  const emitted = new WeakSet<DenLayout>([opened]);

  function record(den: DenLayout, drag?: object) {
    setState(({ history }) => ({ history: changeDen(history, den, { now: performance.now(), drag }) }));
    emitted.add(den);
  }

  /**
   * Makes an edit, asks before photos go with it, or says why it cannot be. False when the den stays as it is. All edits of
   * one `drag` are undone together.
   */
  function apply(edit: Edit, { isSure = false, drag }: { isSure?: boolean; drag?: object } = {}): boolean {
    const { history, isSaving } = getState();
    const edited = isSaving || isClosed ? null : edit(history.den);
    if (!edited) return false;
    if ('notice' in edited) {
      setState({ notice: edited.notice });
      return false;
    }
    const { den, ...selected } = edited;
    const photos = isSure ? 0 : photosLost(history.den, den);
    if (photos > 0) {
      setState({ atStake: { photos, edit } });
      return false;
    }
    const isChanged = den !== history.den;
    if (isChanged) record(den, drag);
    setState({ notice: '', ...selected });
    if (isChanged) emit(den);
    return true;
  }

  function travel(go: (history: DenHistory) => DenHistory) {
    const state = getState();
    const { history, tool } = state;
    const next = go(history);
    if (next === history || isBusy(state)) return;
    // Drawing goes on; what was selected may not exist any more.
    setState({ ...NOTHING_SELECTED, history: next, tool: tool?.kind === 'place' ? null : tool });
    emitted.add(next.den);
    emit(next.den);
  }

  return {
    useDenEditorState,
    apply,

    /** Gives its end: what arrives after it, such as an upload, changes nothing. */
    start() {
      isClosed = false;
      return () => {
        isClosed = true;
      };
    },

    /** Takes over a den that was changed elsewhere. */
    receive(den: DenLayout): void {
      if (!emitted.has(den)) record(den);
    },

    /** Confirms or drops that edit. */
    decide(isSure: boolean): void {
      const { atStake } = getState();
      setState({ atStake: null });
      if (isSure && atStake) apply(atStake.edit, { isSure: true });
    },

    /** For fields of the den itself, such as its colours. */
    changeFields: (fields: Partial<DenLayout>): boolean => apply(den => ({ den: { ...den, ...fields } })),

    /** Changes one piece as it is now. Does nothing when it is gone, or when `change` finds nothing to do. */
    applyToLatestItem: (index: number, change: (item: DenItem) => DenItem | null | undefined): boolean =>
      apply(den => {
        const item = den.items[index];
        const changed = item && change(item);
        return changed ? { den: replaceItem(den, index, changed) } : null;
      }),

    undo: () => travel(undoDen),
    redo: () => travel(redoDen),

    /**
     * Whether there is something to lose: a change, or a picture that is still on its way. Going back to the den that was
     * opened makes it clean again.
     */
    isDirty: (): boolean => getState().isUploading || JSON.stringify(getState().history.den) !== openedText,
    /** How the length of a side has changed since the editor was opened. */
    sizeChange: (): number => 2 * (denHalfSize(getState().history.den) - denHalfSize(opened)),

    select: (selection: Selection | null) => setState({ selection, tool: null }),
    selectWindow: (windowIndex: number | null) => setState({ windowIndex }),
    chooseWallForWindows: (wallForWindows: WallName) => setState({ wallForWindows }),

    /** A piece in hand stays there, so that it can be placed from any tab. */
    openTab(tab: CatalogTabId): void {
      const { tool } = getState();
      const isDrawing = tool !== null && tool.kind !== 'place';
      setState({ tab, search: '', tool: isDrawing && tab !== 'walls' ? null : tool });
    },
    searchFor: (search: string) => setState({ search }),

    /** Takes up a piece to place, or puts it away again. */
    arm(type: DenItemType): void {
      const { tool } = getState();
      const isArmed = tool?.kind === 'place' && tool.type === type;
      setState({ selection: null, tool: isArmed ? null : { kind: 'place', type } });
    },

    /** The same for drawing walls and doorways. */
    armWallTool(kind: WallTool): void {
      const isArmed = getState().tool?.kind === kind;
      setState({ selection: null, notice: '', tool: isArmed ? null : { kind, start: null } });
    },

    /** What was placed last stays selected. */
    endTool: () => setState({ tool: null }),

    /** Lets go of everything. False when there was nothing to let go of. */
    letGo(): boolean {
      const { selection, tool } = getState();
      setState({ selection: null, tool: null });
      return selection !== null || tool !== null;
    },

    /** Does what a press on the empty plan means: place the piece in hand, begin or end a wall, or deselect. */
    pressPlan(point: FloorPoint): void {
      const { tool, history } = getState();
      if (!tool) {
        setState({ selection: null });
      } else if (tool.kind === 'place') {
        apply(den => placeItem(den, tool.type, point));
      } else {
        const { kind, start } = tool;
        const pressed = snapToGrid(history.den, point);
        if (!start) {
          setState({ tool: { kind, start: pressed } });
          return;
        }
        const end = constrainWallEnd(history.den, start, pressed, kind);
        apply(den => {
          const drawn = drawWall(den, start, end, kind);
          // Walls go on from where the last one ended; doorways stand alone.
          return drawn && 'den' in drawn
            ? { ...drawn, tool: { kind, start: kind === 'wall' ? end : null } }
            : drawn;
        });
      }
    },

    setSaving: (isSaving: boolean) => setState({ isSaving }),
    /** Everything else waits while a picture is uploaded. */
    beginUpload: () => setState({ isUploading: true, uploadError: '' }),
    endUpload: () => setState({ isUploading: false }),
    failUpload: (uploadError: string) => setState({ uploadError }),
  };
}

export type DenEditor = ReturnType<typeof createDenEditor>;
