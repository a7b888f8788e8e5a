/*
 * Turns key presses inside the editor into edits, undo and redo, or changes of focus and
 * selection. A press in a field goes to one handler and a press elsewhere to another, and both
 * report whether they used the key. Only used keys are stopped and lose their browser default, so
 * the rest keep working as usual.
 */
import type { KeyboardEvent } from 'react';
import { getShortcutKey } from '#ui/shortcutKey.ts';
import { focusPlan } from './editorFocus.tsx';
import type { DenEditor } from './editorStore.ts';
import { isBusy } from './editorStore.ts';
import { deleteItem, duplicateItem, rotateItem } from './itemEdits.ts';
import { type NudgeDirection, nudgeTowards } from './nudgeItem.ts';
import { changePendant } from './roomEdits.ts';
import { deleteWall } from './wallEdits.ts';

const FIELDS = 'input, textarea, [role="combobox"]';

const ARROWS: Partial<Record<string, NudgeDirection>> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'up',
  ArrowDown: 'down',
};

/** Handles the editor's shortcuts. Stops the keys it has handled, so that Escape doesn't also close the room. */
export function handleEditorKey(editor: DenEditor, event: KeyboardEvent): void {
  // While an input method is composing text, keys such as Escape belong to it.
  if (event.defaultPrevented || event.nativeEvent.isComposing) return;
  if (isBusy(editor.useDenEditorState.getState())) {
    // Nothing may be edited during an upload or while saving, but the key must not reach the room
    // behind the editor either.
    event.stopPropagation();
    return;
  }
  const { target } = event;
  if (!(target instanceof Element)) return;
  if (
    target.matches(FIELDS) ? handleFieldKey(editor, event, target) : handleShortcut(editor, event, target)
  ) {
    event.preventDefault();
    event.stopPropagation();
  }
}

/** Fields handle their own keys, except Escape: it clears the search, or moves the focus to the plan. */
function handleFieldKey(editor: DenEditor, { key, currentTarget }: KeyboardEvent, field: Element): boolean {
  if (key !== 'Escape') return false;
  if (field.matches('[type="search"]') && editor.useDenEditorState.getState().search) editor.searchFor('');
  else focusPlan(currentTarget);
  return true;
}

/** Returns false if the key does nothing here. */
function handleShortcut(editor: DenEditor, event: KeyboardEvent, target: Element): boolean {
  const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
  const { selection } = editor.useDenEditorState.getState();
  const item = selection?.kind === 'item' ? selection.index : null;
  if (ctrlKey || metaKey) {
    // Alt rules out the letter shortcuts, because on some keyboards AltGr is reported as Ctrl and
    // Alt together.
    const letter = altKey ? '' : getShortcutKey(event);
    if (letter === 'z') shiftKey ? editor.redo() : editor.undo();
    else if (letter === 'y') editor.redo();
    else if (letter === 'd' && item !== null) editor.apply(den => duplicateItem(den, item));
    else return false;
    // The key counts as used even if there was nothing to undo, so the browser's own action for it
    // doesn't run.
    return true;
  }
  if (key === 'Escape') return editor.release();
  if (key === 'Delete' || key === 'Backspace') return deleteSelected(editor);
  if (item === null) return false;
  // Arrow keys don't nudge the piece while a button has the focus, but R still turns it.
  const way = target.closest('button') ? undefined : ARROWS[key];
  if (way) editor.apply(den => nudgeTowards(den, item, way));
  else if (getShortcutKey(event) === 'r') editor.apply(den => rotateItem(den, item));
  else return false;
  return true;
}

/** Deletes the selection. The TV can't be deleted, because every den has one. */
export function deleteSelected(editor: DenEditor): boolean {
  const { selection } = editor.useDenEditorState.getState();
  switch (selection?.kind) {
    case 'item':
      return editor.apply(den => deleteItem(den, selection.index));
    case 'wall':
      return editor.apply(den => deleteWall(den, selection.index));
    case 'pendant':
      // The lamp is hidden by a flag instead of being removed, so the selection is cleared in the
      // same edit.
      return editor.apply(den => ({ ...changePendant(den, { hidden: true }), selection: null }));
    default:
      return false;
  }
}
