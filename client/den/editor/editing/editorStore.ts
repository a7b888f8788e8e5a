import { create } from 'zustand';
import type { DenItem, DenItemType, DenLayout, WallName } from '#contract/places/denLayout.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { CatalogTabId } from '../catalogue/catalogTabs.ts';
import { changeDen, createHistory, type DenHistory, redoDen, undoDen } from './denHistory.ts';
import { type EditResult, replaceItem, type Selection } from './edit.ts';
import { placeItem } from './itemEdits.ts';
import { constrainWallEnd, drawWall, snapToGrid, type WallTool } from './wallEdits.ts';

/** What the next press on the plan does: place a piece, or draw a wall. `start` is where the wall starts. */
export type PlanTool =
  | { readonly kind: 'place'; readonly type: DenItemType }
  | { readonly kind: WallTool; readonly start: FloorPoint | null };

type Edit = (
  den: DenLayout,
) => EditResult | (Extract<EditResult, { readonly den: DenLayout }> & { readonly tool: PlanTool });

export type DenEditorState = {
  readonly history: DenHistory;
  readonly selection: Selection | null;
  readonly tool: PlanTool | null;
  readonly tab: CatalogTabId;
  /** If this contains text, the search results replace the open tab. */
  readonly search: string;
  /** Index of the selected window in the den's list of windows. */
  readonly windowIndex: number | null;
  readonly wallForWindows: WallName;
  /** Why the last edit wasn't possible. Empty if it was. */
  readonly notice: string;
  readonly isUploading: boolean;
  readonly uploadError: string;
  /** While this is true, edits would be lost, because the saved den will replace the edited one. */
  readonly isSaving: boolean;
};

export const isBusy = ({ isUploading, isSaving }: DenEditorState): boolean => isUploading || isSaving;

const NOTHING_SELECTED = { selection: null, tool: null, windowIndex: null, notice: '' } as const;

/**
 * Creates the editor for one den. Calls `emit` with every changed den, to show and save it. Each edit is applied to the
 * latest den, so edits in quick succession or after a long upload never undo each other.
 */
export function createDenEditor(opened: DenLayout, emit: (den: DenLayout) => void) {
  const useDenEditorState = create<DenEditorState>()(() => ({
    history: createHistory(opened),
    selection: null,
    tool: null,
    tab: 'furniture',
    search: '',
    windowIndex: null,
    wallForWindows: 'S',
    notice: '',
    isUploading: false,
    uploadError: '',
    isSaving: false,
  }));
  const { getState, setState } = useDenEditorState;
  const openedText = JSON.stringify(opened);
  let isClosed = false;
  /** Emitted dens come back through `receive` a little later, when the den may have changed again. */
  const emitted = new WeakSet<DenLayout>([opened]);

  function record(den: DenLayout, drag?: object) {
    setState(({ history }) => ({ history: changeDen(history, den, { now: performance.now(), drag }) }));
    emitted.add(den);
  }

  /**
   * Makes an edit, or shows a notice if it isn't possible. Returns false if the edit wasn't made. All edits with the same
   * `drag` are undone together.
   */
  function apply(edit: Edit, { drag }: { drag?: object } = {}): boolean {
    const { history, isSaving } = getState();
    const edited = isSaving || isClosed ? null : edit(history.den);
    if (!edited) return false;
    if ('notice' in edited) {
      setState({ notice: edited.notice });
      return false;
    }
    const { den, ...selected } = edited;
    const isChanged = den !== history.den;
    if (isChanged) record(den, drag);
    setState({ notice: '', ...selected });
    if (isChanged) emit(den);
    return true;
  }

  function changeHistory(go: (history: DenHistory) => DenHistory) {
    const state = getState();
    const { history, tool } = state;
    const next = go(history);
    if (next === history || isBusy(state)) return;
    // Keep the drawing tool after an undo, but not the selection, because the selected thing may no longer exist.
    setState({ ...NOTHING_SELECTED, history: next, tool: tool?.kind === 'place' ? null : tool });
    emitted.add(next.den);
    emit(next.den);
  }

  return {
    useDenEditorState,
    apply,

    /** Returns a function that stops the editor. Anything that arrives later, such as an upload, changes nothing. */
    start() {
      isClosed = false;
      return () => {
        isClosed = true;
      };
    },

    /** Shows a den that was changed outside the editor. */
    receive(den: DenLayout): void {
      if (!emitted.has(den)) record(den);
    },

    changeFields: (fields: Partial<DenLayout>): boolean => apply(den => ({ den: { ...den, ...fields } })),

    /** Changes one piece of the latest den. Does nothing if the piece was deleted or `change` returns nothing. */
    applyToLatestItem: (index: number, change: (item: DenItem) => DenItem | null | undefined): boolean =>
      apply(den => {
        const item = den.items[index];
        const changed = item && change(item);
        return changed ? { den: replaceItem(den, index, changed) } : null;
      }),

    undo: () => changeHistory(undoDen),
    redo: () => changeHistory(redoDen),

    /**
     * True if closing the editor would lose something: a change, or an upload in progress. False again if the
     * user has undone every change.
     */
    isDirty: (): boolean => getState().isUploading || JSON.stringify(getState().history.den) !== openedText,
    /** Returns how many metres the sides have grown since the editor opened. */
    getSizeChange: (): number => 2 * (denHalfSize(getState().history.den) - denHalfSize(opened)),

    select: (selection: Selection | null) => setState({ selection, tool: null }),
    selectWindow: (windowIndex: number | null) => setState({ windowIndex }),
    chooseWallForWindows: (wallForWindows: WallName) => setState({ wallForWindows }),

    /**
     * Opens a tab. The piece in hand can be placed from any tab, but drawing walls or doorways stops outside the walls tab.
     */
    openTab(tab: CatalogTabId): void {
      const { tool } = getState();
      const isDrawing = tool !== null && tool.kind !== 'place';
      setState({ tab, search: '', tool: isDrawing && tab !== 'walls' ? null : tool });
    },
    searchFor: (search: string) => setState({ search }),

    /** Starts placing pieces of this type, or stops if the user was already placing them. */
    togglePlacing(type: DenItemType): void {
      const { tool } = getState();
      const isActive = tool?.kind === 'place' && tool.type === type;
      setState({ selection: null, tool: isActive ? null : { kind: 'place', type } });
    },

    toggleWallTool(kind: WallTool): void {
      const isActive = getState().tool?.kind === kind;
      setState({ selection: null, notice: '', tool: isActive ? null : { kind, start: null } });
    },

    /** Puts the tool away, but keeps the last placed piece selected. */
    endTool: () => setState({ tool: null }),

    /** Clears the selection and the tool. Returns false if there was neither. */
    release(): boolean {
      const { selection, tool } = getState();
      setState({ selection: null, tool: null });
      return selection !== null || tool !== null;
    },

    /**
     * Handles a press on an empty spot of the plan: places the piece in hand, starts or ends a
     * wall, or clears the selection.
     */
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
          // The next wall starts where the last one ended. Doorways are drawn one by one.
          return drawn && 'den' in drawn
            ? { ...drawn, tool: { kind, start: kind === 'wall' ? end : null } }
            : drawn;
        });
      }
    },

    setSaving: (isSaving: boolean) => setState({ isSaving }),
    /** The user can't edit anything else during an upload. */
    startUpload: () => setState({ isUploading: true, uploadError: '' }),
    endUpload: () => setState({ isUploading: false }),
    failUpload: (uploadError: string) => setState({ uploadError }),
  };
}

export type DenEditor = ReturnType<typeof createDenEditor>;
