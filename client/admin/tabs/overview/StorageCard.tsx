/*
 * Shows how full the upload storage is and lets an admin delete unused uploads after a
 * confirmation. One loaded record feeds the bar, its color and the status line. Confirming the
 * dialog runs the cleanup, which reloads that record, so the bar follows the freed space, and then
 * puts its result in place of the level text.
 */
import { useState } from 'react';
import type { AdminStorage } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { adminApi } from '../../adminApi.ts';
import { useConfirm } from '../../parts/AskDialog.tsx';
import { LoadedView } from '../../parts/LoadedView.tsx';
import { Section } from '../../parts/Section.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatBytes } from '../../words/formats.ts';
import styles from './overview.module.css';

/**
 * Keyed by the contract's level type, so a level added there fails type checking until it gets a
 * color.
 */
const COLORS: Readonly<Record<AdminStorage['level'], string>> = {
  ok: 'var(--ok)',
  warn: 'var(--warn)',
  critical: 'var(--danger)',
};

/**
 * Only the `ok` level shows the number: 42 percent reads "42% used.", while the other two levels
 * give words alone.
 */
const getLevelText = ({ level, percent }: AdminStorage) =>
  level === 'ok' ? `${percent}% used.` : level === 'warn' ? 'Filling up.' : 'Almost full.';

/** Disk space used by uploads, with a button that removes unused files. */
export function StorageCard({ run }: { readonly run: AdminCall }) {
  const known = useLoaded('storage', {
    load: () => run(adminApi.adminStorage),
    getErrorText: () => 'Could not load the upload storage.',
  });
  // Empty until a cleanup succeeds. From then on the result hides the level text for as long as
  // the card stays mounted.
  const [message, setMessage] = useState('');
  const { ask, dialog } = useConfirm();

  async function cleanUp() {
    // The reload runs after a failure too. A rejected call then leaves this function here, so the
    // message is set only when there are real numbers to report.
    const cleaned = await run(token => adminApi.adminStorageCleanup(token, null)).finally(known.reload);
    setMessage(`Removed ${cleaned.deletedFiles} unused files (${formatBytes(cleaned.freedBytes)}).`);
  }
  return (
    <LoadedView from={known} loading={null}>
      {storage => (
        <Section
          title="Upload storage"
          sub={`${formatBytes(storage.usedBytes)} of ${formatBytes(storage.maxBytes)} · ${storage.fileCount.toLocaleString()} files`}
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
            <i style={{ width: `${Math.min(100, storage.percent)}%`, background: COLORS[storage.level] }} />
          </div>
          <p className={styles.totals} role="status">
            {message || getLevelText(storage)}
          </p>
          {dialog}
        </Section>
      )}
    </LoadedView>
  );
}
