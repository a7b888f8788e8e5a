import { type PointerEvent, type RefObject, useRef } from 'react';
import { shouldCloseSheet } from './sheetFling.ts';

type SheetGripProps = {
  sheet: RefObject<HTMLElement | null>;
  onClose(): void;
};

/** The speed is measured over this time before the release, because the finger may have paused earlier. */
const SPEED_WINDOW_MS = 80;

/** The handle at the top of a bottom sheet on phones. The sheet follows the finger, and a swipe down closes it. */
export function SheetGrip({ sheet, onClose }: SheetGripProps) {
  const pull = useRef<{ startY: number; trail: { y: number; time: number }[] }>(undefined);

  const moveSheet = (pulled: number | undefined) => {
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
    while (trail.length > 2 && timeStamp - (trail[0]?.time ?? 0) > SPEED_WINDOW_MS) trail.shift();
    moveSheet(Math.max(0, clientY - startY));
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
    if (!shouldCloseSheet(fling)) {
      moveSheet(undefined);
      return;
    }
    onClose();
    // A sheet that closes fades out from where it was released. A sheet that stays, such as an incoming call or a form that
    // is being sent, moves back.
    setTimeout(() => moveSheet(undefined));
  };
  const onPointerCancel = () => {
    pull.current = undefined;
    moveSheet(undefined);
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
