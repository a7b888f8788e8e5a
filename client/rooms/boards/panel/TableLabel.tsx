/*
 * Keeps a DOM label over a point above the table's centre. Each animation frame projects that
 * point through the scene and writes the position straight to the element, so React doesn't render
 * again when the camera moves.
 */
import { useEffect, useRef } from 'react';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import type { LoungeScene } from '../../scene/loungeScene.ts';
import styles from './panel.module.css';

const ABOVE_TABLE = 1.5;

type TableLabelProps = {
  readonly scene: Pick<LoungeScene, 'project'>;
  readonly place: RoomTable;
  readonly title: string;
  readonly game: string | null;
  onBack(): void;
};

/** A label above the user's table while they look into the room, with a button back to the game. */
export function TableLabel({ scene, place, title, game, onBack }: TableLabelProps) {
  const label = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const { centre } = place;
    let frame = 0;
    const follow = () => {
      // The next frame is requested before the early return, so the loop survives a missing label,
      // and `frame` holds the id that the cleanup has to cancel.
      frame = requestAnimationFrame(follow);
      const point = scene.project(centre.x, ABOVE_TABLE, centre.z);
      if (!label.current) return;
      // Without a projected point the label is hidden and keeps its last position.
      label.current.style.visibility = point ? 'visible' : 'hidden';
      if (point)
        label.current.style.transform = `translate(${point.x}px, ${point.y}px) translate(-50%, -100%)`;
    };
    follow();
    return () => cancelAnimationFrame(frame);
  }, [scene, place]);
  return (
    <Glass ref={label} className={styles.label}>
      <b>{title}</b>
      {game && <span>{game}</span>}
      <Button kind="primary" onClick={onBack}>
        Back to table
      </Button>
    </Glass>
  );
}
