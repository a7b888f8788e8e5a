/*
 * Heads the editor panel with undo, redo, the guide button and a line that says what is going on.
 * That line is worked out from the active tool, the selection and the den in the history. It is a
 * status region, so screen readers can announce it as it changes.
 */
import { CircleQuestionMark, Redo2, Undo2 } from 'lucide-react';
import { formatCount } from '#core/text/format.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { type DenEditorState, isBusy } from '../editing/editorStore.ts';
import styles from './panel.module.css';

/** Returns the text that describes the active tool, the selection or the room. */
function activityText({ history: { den }, selection, tool }: DenEditorState): string {
  // The order of the checks sets the priority: the wall tools, a selected wall, the placing tool,
  // a selected item, and last the room summary.
  if (tool?.kind === 'door') return 'Adding doorways';
  if (tool?.kind === 'wall') return 'Drawing walls';
  if (selection?.kind === 'wall')
    return `Editing: ${den.walls?.[selection.index]?.door ? 'Doorway' : 'Wall'}`;
  if (tool?.kind === 'place') return `Placing: ${DEN_CATALOG[tool.type].label}`;
  // The index may no longer match an item, for instance after a deletion; the result is then
  // undefined and the room summary is shown.
  const item = selection?.kind === 'item' ? den.items[selection.index] : undefined;
  if (item) return `Editing: ${DEN_CATALOG[item.type].label}`;
  const { length } = den.items;
  // The size is stored as half a side, so a half size of 6 reads as 12×12 m.
  const side = 2 * denHalfSize(den);
  return `Build your cosy room · ${formatCount(length, 'piece')} · ${side}×${side} m`;
}

export function Header({ isGuideShown, onGuide }: { isGuideShown: boolean; onGuide: () => void }) {
  const { useDenEditorState, undo, redo } = useDenEditor();
  const activity = useDenEditorState(activityText);
  const isWaiting = useDenEditorState(isBusy);
  // Undo and redo need a step in their direction, and both wait while the editor is busy.
  const canUndo = useDenEditorState(({ history }) => history.past.length > 0);
  const canRedo = useDenEditorState(({ history }) => history.future.length > 0);
  return (
    <header className={styles.header}>
      <h2 className="heading">Decorate</h2>
      <IconButton label="Undo" data-tip="Undo (Ctrl+Z)" disabled={!canUndo || isWaiting} onClick={undo}>
        <Undo2 />
      </IconButton>
      <IconButton label="Redo" data-tip="Redo (Ctrl+Y)" disabled={!canRedo || isWaiting} onClick={redo}>
        <Redo2 />
      </IconButton>
      <IconButton
        label="How to decorate"
        className={isGuideShown ? 'on' : undefined}
        aria-expanded={isGuideShown}
        onClick={onGuide}
      >
        <CircleQuestionMark />
      </IconButton>
      <small role="status">{activity}</small>
    </header>
  );
}
