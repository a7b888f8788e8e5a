/*
 * Renders the list of windows and the controls to add, move, resize and delete them. A window has
 * no id: its position in the list identifies it in the store's selection, in the rows and in each
 * edit. All changes go through `apply` with a function that takes the current den and returns the
 * new one, and the list then renders again from the edited copy.
 */
import { ArrowLeft, ArrowRight, Trash2 } from 'lucide-react';
import {
  denWindows,
  MAX_WINDOWS,
  WALL_NAMES,
  WINDOW_WIDTHS,
  type WindowInWall,
} from '#rules/den/room/windows.ts';
import { getEntries } from '#rules/keys.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { RowItem } from '#ui/rows/RowItem.tsx';
import { useDenEditor, useEditedDen } from '../../editing/editorContext.ts';
import { addDenWindow, changeWindow, deleteWindow } from '../../editing/windowEdits.ts';
import styles from './rooms.module.css';

/**
 * Pairs of a wall's key and its name. `Segmented` takes them as they are, while `Select` needs
 * them as objects.
 */
const WALLS = getEntries(WALL_NAMES);

export function Windows() {
  const { useDenEditorState, apply, selectWindow, chooseWallForWindows } = useDenEditor();
  const windows = denWindows(useEditedDen());
  // The position of the selected window, or null for none. Pressing the selected row again clears
  // it, and only that row shows the tools.
  const selected = useDenEditorState(state => state.windowIndex);
  // Applies only to windows that are still to be added; an existing one changes its wall through
  // its own tools.
  const wallForWindows = useDenEditorState(state => state.wallForWindows);
  return (
    <section aria-label="Windows">
      <h3 className="heading">
        Windows{' '}
        <small>
          {windows.length} / {MAX_WINDOWS}
        </small>
      </h3>
      <p className="hint">
        Windows can go on any wall and show the view outside. Choose a wall, pick a size to add one, then
        slide or resize it.
      </p>
      <Segmented
        label="Wall for new windows"
        className={styles.walls}
        value={wallForWindows}
        onChange={chooseWallForWindows}
        choices={WALLS}
      />
      <fieldset className={styles.sizes} aria-label="Add a window">
        {WINDOW_WIDTHS.map(width => (
          <Button key={width} onClick={() => apply(den => addDenWindow(den, wallForWindows, width))}>
            ＋ {width} m
          </Button>
        ))}
      </fieldset>
      {windows.length === 0 && <p className="hint">No windows: the room is closed off from the outside.</p>}
      <ul className={styles.windows}>
        {windows.map((window, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a window that slides along stays the same row
          <li key={index} className={joinClasses(index === selected && styles.selected)}>
            <RowItem
              aria-pressed={index === selected}
              end={
                <small>
                  {WALL_NAMES[window.wall]} · {signed(window.x)} m
                </small>
              }
              onClick={() => selectWindow(index === selected ? null : index)}
            >
              🪟 {window.w} m
            </RowItem>
            {index === selected && <WindowTools window={window} index={index} />}
          </li>
        ))}
      </ul>
    </section>
  );
}

/**
 * Writes the sign itself, to get a real minus instead of a hyphen: 1.5 becomes "+1.5", -2 becomes
 * "−2", and 0 stays without a sign.
 */
const signed = (x: number) => `${x > 0 ? '+' : x < 0 ? '−' : ''}${Math.abs(x)}`;

/**
 * The tools for the selected window. Each one changes a single property: a press on the left arrow
 * takes a window from x 1 to 0.5, and its wall and width aren't part of the request. The width
 * list works with strings, so the choice is turned back into a number before it reaches the den.
 */
function WindowTools({ window, index }: { window: WindowInWall; index: number }) {
  const { apply } = useDenEditor();
  // Passes on just the changed part, and the index tells `changeWindow` which window it belongs
  // to.
  const change = (part: Partial<WindowInWall>) => apply(den => changeWindow(den, index, part));
  return (
    <div className={styles.windowTools}>
      <IconButton label="Move window left" onClick={() => change({ x: window.x - 0.5 })}>
        <ArrowLeft />
      </IconButton>
      <IconButton label="Move window right" onClick={() => change({ x: window.x + 0.5 })}>
        <ArrowRight />
      </IconButton>
      <Select
        aria-label="Window wall"
        size="small"
        value={window.wall}
        onChange={wall => change({ wall })}
        choices={WALLS.map(([value, text]) => ({ value, text }))}
      />
      <Select
        aria-label="Window width"
        size="small"
        value={`${window.w}`}
        onChange={width => change({ w: Number(width) })}
        choices={WINDOW_WIDTHS.map(width => ({ value: `${width}`, text: `${width} m` }))}
      />
      <IconButton
        label="Delete window"
        className={styles.delete}
        onClick={() => apply(den => deleteWindow(den, index))}
      >
        <Trash2 />
      </IconButton>
    </div>
  );
}
