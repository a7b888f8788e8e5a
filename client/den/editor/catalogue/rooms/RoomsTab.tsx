/*
 * Renders the tab for dividing the den into rooms. The buttons switch a wall tool in the editor's
 * store, and the text below them follows that tool: general steps while none is active, then what
 * the next tap on the plan does. The taps themselves are handled elsewhere; this code only sees
 * their result, as the tool's `start` and as the walls of the edited den.
 */
import { useTemporary } from '#core/time/useTemporary.ts';
import { MAX_WALLS, maxDoorLength } from '#rules/den/room/walls.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor, useEditedDen } from '../../editing/editorContext.ts';
import { setWalls, type WallTool } from '../../editing/wallEdits.ts';
import { ToolBanner } from '../../plan/ToolBanner.tsx';
import { Steps } from '../../rows/Steps.tsx';
import styles from './rooms.module.css';
import { Windows } from './Windows.tsx';

/**
 * `as const` keeps each `kind` a literal, so it fits the type that `toggleWallTool` and the
 * comparison with the active tool expect.
 */
const TOOLS = [
  { kind: 'wall', emoji: '🧱', label: 'Draw walls' },
  { kind: 'door', emoji: '🚪', label: 'Add doorway' },
] as const;

/** The tab for interior walls, doorways and windows. */
export function RoomsTab() {
  const { useDenEditorState: useEditor, toggleWallTool } = useDenEditor();
  const tool = useEditor(state => state.tool);
  // Placing furniture uses the same `tool` field, so it has to be ruled out here. While a piece is
  // being placed, neither button looks pressed and the steps are shown.
  const drawing = tool && tool.kind !== 'place' ? tool : null;
  return (
    <section className={styles.rooms} aria-label="Build rooms">
      <h3 className="heading">Build your own rooms</h3>
      <p className="hint">
        Divide the space with walls, then connect the rooms with doorways. Everything snaps to the 0.5 m grid
        and walls run in straight lines.
      </p>
      <fieldset className={styles.tools} aria-label="Wall tools">
        {TOOLS.map(({ kind, emoji, label }) => (
          <button
            key={kind}
            type="button"
            aria-pressed={drawing?.kind === kind}
            onClick={() => toggleWallTool(kind)}
          >
            <i aria-hidden="true">{emoji}</i>
            {label}
          </button>
        ))}
      </fieldset>
      {drawing ? (
        <NextPress tool={drawing.kind} isStarted={drawing.start !== null} />
      ) : (
        <Steps
          steps={[
            <>
              Press <b>Draw walls</b>, then tap the plan to start and tap again to end each wall.
            </>,
            <>
              Press <b>Add doorway</b> and tap along a wall line to cut a passage between rooms.
            </>,
            'Tap a wall on the plan to recolour it, turn it into a doorway or delete it.',
          ]}
        />
      )}
      <Windows />
      <WallCount />
      <p className="hint">
        Walls are hidden down to a low line in Overview so they never block your view of the furniture.
      </p>
    </section>
  );
}

function NextPress({ tool, isStarted }: { tool: WallTool; isStarted: boolean }) {
  const emoji = TOOLS.find(({ kind }) => kind === tool)?.emoji;
  // A wall can continue from its end point, so its hint mentions Esc as the way to finish; a
  // doorway is complete after the second tap.
  if (isStarted)
    return (
      <ToolBanner emoji={emoji}>
        Tap where it should end{tool === 'wall' ? ' and keep going, or press Esc to finish.' : '.'}
      </ToolBanner>
    );
  return (
    <ToolBanner emoji={emoji}>
      <b>Tap the plan</b> to start {tool === 'wall' ? 'a wall' : `a doorway (up to ${maxDoorLength} m)`}.
    </ToolBanner>
  );
}

/** How long "Clear all walls" waits for the second press, which confirms. */
const SURE_MS = 3_000;

function WallCount() {
  const { apply } = useDenEditor();
  // A den without a `walls` field counts as having none, which also disables the button.
  const count = useEditedDen().walls?.length ?? 0;
  // The value falls back to undefined when the time is up, and the default turns that into false.
  const [isAsking = false, ask] = useTemporary<boolean>(SURE_MS);

  const press = () => {
    // Removes all walls in one edit. The selection goes with them, as it could point to a wall
    // that is gone.
    if (isAsking) apply(den => ({ den: setWalls(den, []), selection: null }));
    // The first press starts the question, and the confirming one ends it, so clearing again takes
    // two new presses.
    ask(!isAsking);
  };
  return (
    <div className={styles.count}>
      <span>
        {count} / {MAX_WALLS} walls
      </span>
      <Button size="small" kind={isAsking ? 'danger' : undefined} disabled={count === 0} onClick={press}>
        {isAsking ? 'Tap again to remove all' : 'Clear all walls'}
      </Button>
    </div>
  );
}
