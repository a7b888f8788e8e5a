import { useEffect, useState } from 'react';
import { clearLinkPreviewCache } from '#chat/embeds/linkPreviews.ts';
import { desktopBridge } from '#core/desktopBridge.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Card } from '#ui/rows/Card.tsx';
import settings from '../settings.module.css';
import { formatMegabytes, memoryLines } from './memory.ts';
import styles from './performance.module.css';

const READ_EVERY_MS = 3_000;

/** Gives the line that says what is gone. */
async function clearCache(): Promise<string> {
  clearLinkPreviewCache();
  const bytes = await desktopBridge()
    .performance?.clearCache()
    .catch(() => undefined);
  return bytes === undefined
    ? 'Cleared cached link previews.'
    : `Cleared ${formatMegabytes(bytes)} of cached files.`;
}

/** How much memory is in use, followed live, and a way to free some. */
export function MemoryCard() {
  const [lines, setLines] = useState<readonly string[]>([]);
  const [cleared, setCleared] = useState('');
  useEffect(() => {
    let isShown = true;
    const read = async () => {
      const found = await memoryLines();
      if (isShown) setLines(found);
    };
    void read();
    const timer = setInterval(read, READ_EVERY_MS);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
  }, []);
  return (
    <Card className={`${settings.line} ${styles.memory}`}>
      <div className="grow">
        <h3 className="h">Memory</h3>
        {lines.map(line => (
          <p key={line}>{line}</p>
        ))}
        <p className="hint">
          Removes {desktopBridge().performance && 'cached images and '}link previews. You stay signed in and
          your settings are kept.
        </p>
        {cleared && <p role="status">{cleared}</p>}
      </div>
      <Button onClick={async () => setCleared(await clearCache())}>Clear cache</Button>
    </Card>
  );
}
