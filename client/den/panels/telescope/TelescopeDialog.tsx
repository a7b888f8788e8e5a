/*
 * Shows a dialog with a star chart on a canvas, under a line with the time and the moon's phase.
 * The line is written once on opening, while the chart is painted again on a timer with the
 * current date until the dialog closes.
 */
import { useEffect, useRef, useState } from 'react';
import { PanelDialog } from '../PanelDialog.tsx';
import { drawSkyChart, SKY_CHART_SIZE } from './drawSky.ts';
import { moonPhase } from './sky.ts';
import styles from './telescope.module.css';

/**
 * A star's twinkle in `drawStarField` repeats about every 3.1 seconds, so each cycle gets about
 * twelve steps.
 */
const REPAINT_MS = 250;

const time = new Intl.DateTimeFormat(undefined, { hour: '2-digit', minute: '2-digit' });

/** Returns a text such as `09:40 PM · Waxing crescent, 22% lit`. */
function describeTonight(now: Date): string {
  const { name, illumination } = moonPhase(now);
  return `${time.format(now)} · ${name}, ${Math.round(illumination * 100)}% lit`;
}

/** Shows the view through the den's telescope: the stars above the user at this moment. */
export default function TelescopeDialog({ onClose }: { onClose: () => void }) {
  const chart = useRef<HTMLCanvasElement>(null);
  // The initializer function runs only on the first render, so the text keeps the time of opening.
  const [intro] = useState(() => describeTonight(new Date()));
  useEffect(() => {
    const context = chart.current?.getContext('2d');
    if (!context) return;
    const paint = () => drawSkyChart(context, new Date(), performance.now() / 1000);
    // Paints at once, as the timer first fires after a full interval and the canvas would be blank
    // until then.
    paint();
    const timer = setInterval(paint, REPAINT_MS);
    return () => clearInterval(timer);
  }, []);
  return (
    <PanelDialog
      overline="TELESCOPE"
      title="Tonight's sky"
      label="Star map"
      intro={intro}
      closeLabel="Close star map"
      className={styles.telescope}
      onClose={onClose}
    >
      <canvas
        ref={chart}
        width={SKY_CHART_SIZE}
        height={SKY_CHART_SIZE}
        role="img"
        aria-label="Chart of the northern sky"
      />
      <p className="hint">
        The northern sky for your time zone, turned by the real time. The moon is in the corner.
      </p>
    </PanelDialog>
  );
}
