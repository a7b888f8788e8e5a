import { useCallback, useState } from 'react';
import type { AdminStorage } from '#contract/installation/adminRecords.ts';
import { Button } from '#ui/controls/Button.tsx';
import { adminApi } from '../../adminApi.ts';
import { useAsk } from '../../parts/AskDialog.tsx';
import { Section } from '../../parts/Section.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatBytes } from '../../words/formats.ts';
import { useLoaded } from '../useLoaded.ts';
import styles from './overview.module.css';

const COLORS: Readonly<Record<AdminStorage['level'], string>> = {
  ok: 'var(--ok)',
  warn: 'var(--warn)',
  critical: 'var(--danger)',
};

const levelText = ({ level, percent }: AdminStorage) =>
  level === 'ok' ? `${percent}% used.` : level === 'warn' ? 'Filling up.' : 'Almost full.';

/** What uploads take of the disk, and the way to remove those that nothing uses. */
export function StorageCard({ run }: { readonly run: AdminCall }) {
  const load = useCallback(() => run(adminApi.adminStorage), [run]);
  const { data: storage, reload } = useLoaded(load);
  const [message, setMessage] = useState('');
  const { ask, dialog } = useAsk();
  if (!storage) return null;
  const { usedBytes, maxBytes, fileCount, percent, level } = storage;

  async function cleanUp() {
    const cleaned = await run(token => adminApi.adminStorageCleanup(token, null));
    if (cleaned) {
      setMessage(`Removed ${cleaned.deletedFiles} unused files (${formatBytes(cleaned.freedBytes)}).`);
    }
    await reload();
  }
  return (
    <Section
      title="Upload storage"
      sub={`${formatBytes(usedBytes)} of ${formatBytes(maxBytes)} · ${fileCount.toLocaleString()} files`}
      end={
        <Button
          size="small"
          onClick={() =>
            ask({
              title: 'Remove unused files?',
              body: 'Deletes uploaded files that no message, profile or server uses any more. Messages are not touched.',
              label: 'Remove unused files',
              danger: false,
              run: cleanUp,
            })
          }
        >
          Remove unused files
        </Button>
      }
    >
      <div className="progress" aria-hidden="true">
        <i style={{ width: `${Math.min(100, percent)}%`, background: COLORS[level] }} />
      </div>
      <p className={styles.totals} role="status">
        {message || levelText(storage)}
      </p>
      {dialog}
    </Section>
  );
}
