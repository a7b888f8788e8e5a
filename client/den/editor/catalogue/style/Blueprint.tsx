/*
 * Draws the room as an SVG plan, with a centred square for each possible size and a dot for each
 * piece, and lets the user resize it. The den comes from the editor's store, the new den is
 * computed during the click, and the editor then records it. A refused resize never reaches the
 * editor: its reason stays in local state and is shown below the size control.
 */
import { useState } from 'react';
import { DEN_SIZES, denHalfSize } from '#rules/den/room/size.ts';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { useDenEditor, useEditedDen } from '../../editing/editorContext.ts';
import { resizeRoom } from '../../editing/roomEdits.ts';
import { EditError } from '../../rows/EditError.tsx';
import styles from './style.module.css';

/** Units of the drawing per metre. The largest room nearly fills the drawing. */
const SCALE = 4.8;
/**
 * Centre of the 120-unit drawing, where the den's point (0, 0) lies. A piece at x = 5 is drawn at
 * 60 + 5 * 4.8 = 84.
 */
const MIDDLE = 60;

/**
 * The control works with text values, so sizes become strings here and `onChange` turns them back
 * into numbers.
 */
const SIZES = DEN_SIZES.map(size => [`${size}`, size] as const);

/** Shows the room's size among all possible sizes, and lets the owner change it. */
export function Blueprint() {
  const { apply } = useDenEditor();
  const den = useEditedDen();
  const [notice, setNotice] = useState('');
  const side = 2 * denHalfSize(den);

  const resize = (size: number) => {
    const resized = resizeRoom(den, size);
    const isBlocked = resized !== null && 'notice' in resized;
    setNotice(isBlocked ? resized.notice : '');
    // A null result also gets here. The editor treats it as nothing to change.
    if (!isBlocked) apply(() => resized);
  };
  return (
    <section className={styles.blueprint} aria-label="Room blueprint">
      <h3 className="heading">Room blueprint</h3>
      <svg viewBox="0 0 120 120" role="img" aria-label={`Blueprint: room is ${side} by ${side} metres`}>
        {DEN_SIZES.map(size => (
          <rect
            key={size}
            className={joinClasses(size === side && styles.current)}
            x={MIDDLE - (size * SCALE) / 2}
            y={MIDDLE - (size * SCALE) / 2}
            width={size * SCALE}
            height={size * SCALE}
            rx={1.5}
          />
        ))}
        {den.items.map(({ x, z }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: pieces are identified by their position
          <circle key={index} cx={MIDDLE + x * SCALE} cy={MIDDLE + z * SCALE} r={1.1} />
        ))}
      </svg>
      <p className="hint">
        {side} × {side} m · {side * side} m². Pick a size; wall pieces move with their wall.
      </p>
      <Segmented
        label="Room size"
        className={styles.sizes}
        value={`${side}`}
        onChange={size => resize(Number(size))}
        choices={SIZES}
      />
      {notice && <EditError text={notice} />}
    </section>
  );
}
