/*
 * Edits one wall of the den: whether it is solid or a doorway, the style and colour of its door,
 * and its own colour. Each control sends a partial change through one function that applies it to
 * the wall at the given index. The rules that tie the fields together are kept by the controls: a
 * change that ends the use of a field also sets that field to null.
 */
import { RotateCcw } from 'lucide-react';
import type { DenWall } from '#contract/places/denLayout.ts';
import { DOOR_COLORS, DOOR_STYLES, maxDoorLength, wallLength } from '#rules/den/room/walls.ts';
import { getEntries } from '#rules/keys.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Chip } from '#ui/controls/Chip.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { changeWall } from '../editing/wallEdits.ts';
import { Group } from '../rows/rows.tsx';
import styles from './inspectors.module.css';
import { DeleteButton, Sheet, SWATCHES } from './parts.tsx';

/**
 * Pairs of style key and label; the key is what gets stored, except for "open", which is stored as
 * null.
 */
const STYLES = getEntries(DOOR_STYLES);

/**
 * The wall supplies the values to show, while the index says which wall of the den a change or
 * deletion is aimed at.
 */
export function WallInspector({ wall, index }: { wall: DenWall; index: number }) {
  const { apply } = useDenEditor();
  const den = useEditedDen();
  // A missing or null door counts as a solid wall.
  const isDoorway = wall.door === true;
  const length = wallLength(wall);
  // A wall of exactly the maximum length may still become a doorway. The Doorway button is only
  // marked aria-disabled, which doesn't stop clicks, so its handler has to check this value itself
  // before making the change.
  const isTooLong = length > maxDoorLength;
  // A solid wall and a doorway without a stored style both come out as "open". Any other value
  // therefore means a doorway with a real door, and that alone is enough to decide whether the
  // door colour controls are shown.
  const style = (isDoorway && wall.style) || 'open';
  // Null clears a field and an absent field is left alone. Solid wall passes null for door, style
  // and doorColor, so turning the wall into a doorway again starts with an open one. Choosing the
  // open style clears the door colour as well, whereas switching between two other styles keeps
  // it.
  const change = (part: Partial<DenWall>) => apply(now => changeWall(now, index, part));
  return (
    <Sheet
      label="Selected wall"
      emoji={isDoorway ? '🚪' : '🧱'}
      title={isDoorway ? 'Doorway' : 'Wall'}
      aside={<small>{length} m long</small>}
    >
      <fieldset className={`segmented ${styles.kinds}`} aria-label="Wall type">
        <button
          type="button"
          aria-pressed={!isDoorway}
          onClick={() => change({ door: null, style: null, doorColor: null })}
        >
          Solid wall
        </button>
        <button
          type="button"
          aria-pressed={isDoorway}
          // A disabled button couldn't show the tooltip that explains why.
          aria-disabled={isTooLong}
          data-tip={isTooLong ? `Doorways are up to ${maxDoorLength} m` : undefined}
          onClick={() => isTooLong || change({ door: true })}
        >
          Doorway
        </button>
      </fieldset>
      {isDoorway && (
        <Group label="Door style">
          <div className={styles.doors}>
            {STYLES.map(([key, label]) => (
              <Chip
                key={key}
                aria-pressed={key === style}
                onClick={() => change(key === 'open' ? { style: null, doorColor: null } : { style: key })}
              >
                {label}
              </Chip>
            ))}
          </div>
        </Group>
      )}
      {style !== 'open' && (
        <>
          <Group label="Door colour">
            <Swatches
              label="Door colour"
              colors={SWATCHES.door}
              value={wall.doorColor ?? DOOR_COLORS[style]}
              onChange={doorColor => change({ doorColor })}
              custom="Custom door colour"
            />
            <Button size="small" disabled={!wall.doorColor} onClick={() => change({ doorColor: null })}>
              <RotateCcw className="icon-small" />
              Door default
            </Button>
          </Group>
          <p className="hint">
            Doors start closed. In the room, walk up to the door and press E (or click it) to open or close it
            for everyone. A closed door blocks the way; curtains just draw.
          </p>
        </>
      )}
      <Group label="Wall colour">
        <Swatches
          label="Wall colour"
          colors={SWATCHES.decor}
          value={wall.color ?? undefined}
          fallback={den.wall}
          onChange={color => change({ color })}
          custom="Custom wall colour"
          customTip="Custom colour"
        />
      </Group>
      <div className={styles.actions}>
        <Button disabled={!wall.color} onClick={() => change({ color: null })}>
          <RotateCcw className="icon-small" />
          Room colour
        </Button>
        <DeleteButton />
      </div>
      <p className="hint">
        Delete removes it · Esc deselects. To change its length, delete it and draw it again.
      </p>
    </Sheet>
  );
}
