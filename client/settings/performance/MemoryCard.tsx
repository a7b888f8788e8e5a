/*
 * Shows how much memory the app uses and offers to clear its caches. The figures come from two
 * independent sources, the desktop app and the browser, and either may be absent. They are read
 * when the card appears and then on a timer until it goes away.
 */
import { useEffect, useState } from 'react';
import { clearLinkPreviewCache } from '#core/messages/linkPreviews.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Card } from '#ui/rows/Card.tsx';
import settings from '../settings.module.css';
import styles from './performance.module.css';

const formatMegabytes = (bytes: number): string => `${Math.round(bytes / 1024 / 1024)} MB`;

/** Only some browsers have `performance.memory`, and TypeScript's own types don't include it. */
type MeasuredPerformance = { readonly memory?: { readonly usedJSHeapSize: number } };

/** Returns the size of this window's JavaScript heap in bytes, if the browser reports it. */
const scriptHeapBytes = (): number | undefined =>
  (globalThis.performance as MeasuredPerformance).memory?.usedJSHeapSize;

async function loadMemoryTexts(): Promise<readonly string[]> {
  // Undefined both without a desktop app and when its report fails, so one missing source doesn't
  // hide the other.
  const report = await getDesktopBridge()
    .performance?.memory()
    .catch(() => undefined);
  const heap = scriptHeapBytes();
  // `formatMegabytes` takes bytes, hence the factor: 204800 KB become 209715200 bytes, shown as
  // "200 MB". The filter drops the lines of missing sources.
  const lines = [
    report && `${formatMegabytes(report.totalKb * 1024)} used by Quorvel`,
    heap !== undefined && `${formatMegabytes(heap)} used by this window's scripts`,
  ].filter(line => typeof line === 'string');
  return lines.length ? lines : ['This browser does not report memory use.'];
}

const UPDATE_EVERY_MS = 3_000;

async function clearCache(): Promise<string> {
  // Runs first and without the desktop app, so the shorter message below is true even if clearing
  // the files fails.
  clearLinkPreviewCache();
  const bytes = await getDesktopBridge()
    .performance?.clearCache()
    .catch(() => undefined);
  // Compares with undefined because 0 bytes is a valid answer and gives "Cleared 0 MB of cached
  // files."
  return bytes === undefined
    ? 'Cleared cached link previews.'
    : `Cleared ${formatMegabytes(bytes)} of cached files.`;
}

export function MemoryCard() {
  const [lines, setLines] = useState<readonly string[]>([]);
  const [cleared, setCleared] = useState('');
  useEffect(() => {
    // A read can still be waiting when the card closes. Stopping the timer doesn't cancel it, so
    // this flag drops its late result.
    let isShown = true;
    const read = async () => {
      const found = await loadMemoryTexts();
      if (isShown) setLines(found);
    };
    // The timer first fires after three seconds, so without this call the card would start without
    // figures.
    void read();
    const timer = setInterval(read, UPDATE_EVERY_MS);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
  }, []);
  return (
    <Card className={`${settings.line} ${styles.memory}`}>
      <div className="grow">
        <h3 className="heading">Memory</h3>
        {lines.map(line => (
          <p key={line}>{line}</p>
        ))}
        <p className="hint">
          Removes {getDesktopBridge().performance && 'cached images and '}link previews. You stay signed in
          and your settings are kept.
        </p>
        {cleared && <p role="status">{cleared}</p>}
      </div>
      <Button onClick={async () => setCleared(await clearCache())}>Clear cache</Button>
    </Card>
  );
}
