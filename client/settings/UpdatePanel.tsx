/*
 * Shows the running version and lets the user check for, follow and install an update. The bridge
 * supplies app and updates, which may be absent: then the page's own version stays and the check
 * button is disabled. useAppUpdate holds the status that check writes to and that the text and
 * buttons are chosen from. Once the status is downloaded, the check button gives way to one that
 * restarts through useRestart, whose question is rendered below the card.
 */
import { useEffect, useState } from 'react';
import type { UpdateStatus } from '#contract/desktop.ts';
import { ignoreFailure } from '#core/async.ts';
import { APP_VERSION } from '#core/platform/appVersion.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useAppUpdate } from '#core/platform/useAppUpdate.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Card } from '#ui/rows/Card.tsx';
import styles from './settings.module.css';
import { useRestart } from './useRestart.tsx';

const FAILED: UpdateStatus = { state: 'error' };

export function UpdatePanel() {
  const { app, updates } = getDesktopBridge();
  const [version, setVersion] = useState<string>(APP_VERSION);
  const { status, setStatus, isInstalling, install } = useAppUpdate();
  const { restart, question } = useRestart(install);

  useEffect(() => {
    let isShown = true;
    // Without a version method, show is undefined and APP_VERSION stays. An empty answer leaves it
    // too, and isShown drops an answer that arrives after unmounting.
    const show = app?.version?.().then(running => isShown && running && setVersion(running));
    if (show) void ignoreFailure(show, "the page's own version is shown");
    return () => {
      isShown = false;
    };
  }, [app]);

  const check = async () => {
    // Set before the request, because the result is accepted only while the status is still
    // checking.
    setStatus({ state: 'checking' });
    // A rejected check becomes FAILED. That has no message, so getUpdateText falls back to its
    // general text.
    const answer = await updates?.check().catch(() => FAILED);
    // Keep a status that arrived during the check, because it is newer than the result of the check.
    if (answer) setStatus(known => (known?.state === 'checking' ? answer : known));
  };
  const isBusy = status?.state === 'checking' || status?.state === 'downloading';
  return (
    <section>
      <h3 className="heading">App version</h3>
      <Card className={styles.line}>
        <div className="grow">
          <b>Quorvel v{version}</b>
          <p className={status?.state === 'error' ? 'hint error' : 'hint'} role="status">
            {updates ? getUpdateText(status) : 'Updates are only available in the installed desktop app.'}
          </p>
        </div>
        {status?.state === 'downloaded' ? (
          <Button kind="primary" busy={isInstalling && 'Restarting…'} onClick={restart}>
            Restart & update
          </Button>
        ) : (
          <Button disabled={!updates} busy={isBusy && 'Checking…'} onClick={check}>
            Check for updates
          </Button>
        )}
      </Card>
      {question}
    </section>
  );
}

function getUpdateText(status: UpdateStatus | null): string {
  switch (status?.state) {
    case 'checking':
      return 'Checking for updates…';
    case 'up-to-date':
      return "You're on the latest version.";
    case 'downloading':
      return `Downloading update… ${status.percent ?? 0}%`;
    case 'downloaded':
      return `Version ${status.version ?? ''} is ready — restart to finish updating.`;
    case 'error':
      return status.message || 'Update check failed. Try again later.';
    case undefined:
      return 'Check whether a newer version of Quorvel is available.';
  }
}
