/*
 * Lets the user move and zoom a picture inside a fixed frame, then draws the framed part as a PNG
 * file. The file is loaded into an image element, whose natural size gives one placement together
 * with the zoom and the saved corner. The preview, the moves and the final drawing all use that
 * placement. Dragging and arrow keys save the corner through the same clamping step.
 */
import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from './crop.module.css';
import { FRAME_WIDTH, getFrameHeight, placeInFrame, toPngName } from './crop.ts';
import { drawPicture } from './drawPicture.ts';

/** How far each arrow key moves the picture, in pixels. */
const ARROWS: Partial<Record<string, readonly [number, number]>> = {
  ArrowLeft: [-10, 0],
  ArrowRight: [10, 0],
  ArrowUp: [0, -10],
  ArrowDown: [0, 10],
};

type ImageCropDialogProps = {
  readonly file: File;
  /** Width of the result divided by its height. */
  readonly aspect: number;
  /** Width of the result, in pixels. */
  readonly outWidth: number;
  /** True to show the frame as a circle. The result is still the whole rectangle. */
  readonly round: boolean;
  readonly title: string;
  onCancel(): void;
  /** Called with the result, which is a PNG. */
  onConfirm(picture: File): void;
};

export default function ImageCropDialog(props: ImageCropDialogProps) {
  const { file, aspect, outWidth, round, title, onCancel, onConfirm } = props;
  const [picture, setPicture] = useState<HTMLImageElement | null>(null);
  const { outcome, setOutcome, run } = useAction((_, errorText) => errorText);
  const [zoom, setZoom] = useState(1);
  const [corner, setCorner] = useState({ x: 0, y: 0 });
  // While dragging, the picture's corner minus the pointer's position; otherwise null. It is a ref
  // because changing it needs no new render.
  const drag = useRef<{ readonly x: number; readonly y: number } | null>(null);

  useEffect(() => {
    const url = URL.createObjectURL(file);
    const loading = new Image();
    loading.onload = () => setPicture(loading);
    // The file isn't a picture, or this browser can't read it.
    loading.onerror = () => setOutcome({ text: 'Please choose an image file.', isError: true });
    loading.src = url;
    return () => {
      // Without its handlers, a replaced file that finishes loading late can't show its picture or
      // its error over the new one.
      loading.onload = loading.onerror = null;
      setOutcome(null);
      setPicture(null);
      URL.revokeObjectURL(url);
    };
  }, [file, setOutcome]);

  // Until a picture is loaded, or if it reports no natural size, 1 × 1 keeps both sides above
  // zero.
  const size = { width: picture?.naturalWidth || 1, height: picture?.naturalHeight || 1 };
  // The slider changes only `zoom`, not `corner`. So the placement is worked out again at each
  // render, and moves start from `placed`.
  const placed = placeInFrame(size, { aspect, zoom, ...corner });

  const moveByKey = (event: KeyboardEvent) => {
    const [right, down] = ARROWS[event.key] ?? [];
    // Compared with undefined because 0 is a valid step: ArrowLeft gives -10 and 0. Other keys
    // keep their usual effect.
    if (right === undefined || down === undefined) return;
    event.preventDefault();
    moveTo(placed.x + right, placed.y + down);
  };
  /** Save the clamped position, because an offset beyond the edge would reappear at the next zoom. */
  const moveTo = (x: number, y: number) => {
    const kept = placeInFrame(size, { aspect, zoom, x, y });
    setCorner({ x: kept.x, y: kept.y });
  };
  const startDragging = (event: PointerEvent) => {
    // The frame keeps getting this pointer's events when it leaves the frame, so the drag
    // continues and its end is noticed.
    event.currentTarget.setPointerCapture(event.pointerId);
    // With the corner at -40 and the pointer at 300, this stores -340. Moving the pointer to 320
    // then puts the corner at -20.
    drag.current = { x: placed.x - event.clientX, y: placed.y - event.clientY };
  };
  const dragPicture = ({ clientX, clientY }: PointerEvent) => {
    if (drag.current) moveTo(drag.current.x + clientX, drag.current.y + clientY);
  };
  const stopDragging = () => {
    drag.current = null;
  };

  const apply = (whole: CanvasImageSource) =>
    run({ errorText: 'Could not crop the image. Please choose another one.' }, async () => {
      const { x, y, width, height } = placed;
      // Converts frame pixels to result pixels. If `outWidth` is twice `FRAME_WIDTH`, a corner at
      // -30 is drawn at -60, and the width and height double too.
      const grown = outWidth / FRAME_WIDTH;
      // A width of 1600 with an aspect of 16 / 9 gives a height of 900.
      const result = { width: outWidth, height: Math.round(outWidth / aspect) };
      const blob = await drawPicture(result, pen => {
        pen.imageSmoothingQuality = 'high';
        // The whole picture is drawn, and whatever falls outside the canvas is cut off. That is
        // the crop.
        pen.drawImage(whole, x * grown, y * grown, width * grown, height * grown);
      });
      onConfirm(new File([blob], toPngName(file.name), { type: 'image/png' }));
    });
  return (
    <Dialog
      title={title}
      onClose={onCancel}
      actions={
        <>
          <Button kind="quiet" onClick={onCancel}>
            Cancel
          </Button>
          <Button kind="primary" disabled={!picture} onClick={() => picture && apply(picture)}>
            Apply
          </Button>
        </>
      }
    >
      <p>Drag to reposition · use the slider to zoom</p>
      {outcome && <OutcomeLine {...outcome} />}
      <div
        className={styles.frame}
        data-round={round || undefined}
        style={{ width: FRAME_WIDTH, height: getFrameHeight(aspect) }}
        role="application"
        aria-label="Crop area"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move the picture
        tabIndex={0}
        onKeyDown={moveByKey}
        onPointerDown={startDragging}
        onPointerMove={dragPicture}
        onPointerUp={stopDragging}
        onPointerCancel={stopDragging}
      >
        {picture && (
          <img
            src={picture.src}
            alt=""
            draggable={false}
            style={{
              width: placed.width,
              height: placed.height,
              transform: `translate(${placed.x}px, ${placed.y}px)`,
            }}
          />
        )}
      </div>
      <div className={styles.zoom}>
        <span aria-hidden="true">Zoom</span>
        <Slider label="Zoom" min={1} max={4} step={0.01} value={zoom} onChange={setZoom} />
      </div>
    </Dialog>
  );
}
