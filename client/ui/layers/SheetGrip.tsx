import { type PointerEvent, type RefObject, useRef } from 'react';
import { closesSheet } from './sheetFling.ts';

type SheetGripProps = {
  sheet: RefObject<HTMLElement | null>;
  onClose(): void;
};

/** Speed is measured over the last moment alone: a pull may rest before it is let go. */
const MOMENT_MS = 80;

/** The bar on top of a phone's bottom sheet. The sheet follows the finger; a flick down closes it. */
export function SheetGrip({ sheet, onClose }: SheetGripProps) {
  const pull = useRef<{ startY: number; trail: { y: number; time: number }[] }>(undefined);

  const follow = (pulled: number | undefined) => {
    if (!sheet.current) return;
    sheet.current.style.translate = pulled === undefined ? '' : `0 ${pulled}px`;
    sheet.current.classList.toggle('pulled', pulled !== undefined);
  };
  const onPointerDown = (event: PointerEvent) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    pull.current = { startY: event.clientY, trail: [{ y: event.clientY, time: event.timeStamp }] };
  };
  const onPointerMove = ({ clientY, timeStamp }: PointerEvent) => {
    if (!pull.current) return;
    const { startY, trail } = pull.current;
    trail.push({ y: clientY, time: timeStamp });
    while (trail.length > 2 && timeStamp - (trail[0]?.time ?? 0) > MOMENT_MS) trail.shift();
    follow(Math.max(0, clientY - startY));
  };
  const onPointerUp = ({ clientY, timeStamp }: PointerEvent) => {
    if (!pull.current) return;
    const { startY, trail } = pull.current;
    pull.current = undefined;
    const from = trail[0] ?? { y: clientY, time: timeStamp };
    const fling = {
      pulled: clientY - startY,
      speed: (clientY - from.y) / Math.max(1, timeStamp - from.time),
      height: sheet.current?.offsetHeight ?? 0,
    };
    if (!closesSheet(fling)) {
      follow(undefined);
      return;
    }
    onClose();
    // It leaves from where it was let go. What stays, such as a call that rings or a form at work, comes back.
    setTimeout(() => follow(undefined));
  };
  const onPointerCancel = () => {
    pull.current = undefined;
    follow(undefined);
  };
  return (
    <div
      className="grip"
      aria-hidden="true"
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onPointerUp={onPointerUp}
      onPointerCancel={onPointerCancel}
    />
  );
}
