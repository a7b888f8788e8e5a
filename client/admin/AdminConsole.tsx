/*
 * Shows the admin dialog to the owner and closes it for anyone else. One admin session lives as
 * long as the open console: while locked, it loads a status and offers the unlock screen; once
 * unlocked, it shows the navigation, the find box and the current tab. Navigation, find box,
 * number keys and tabs change the view through `go`, and requests use the session's `run` and
 * `peek`. Counts travel the other way, from the tab to the navigation.
 */
import { Lock, X } from 'lucide-react';
import { type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { Failure, getFailureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { useClock } from '#core/time/useClock.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import { adminApi } from './adminApi.ts';
import { ConsoleGlyph, ConsoleNav } from './console/ConsoleNav.tsx';
import styles from './console/console.module.css';
import { FindBox } from './console/FindBox.tsx';
import { type AdminNavCounts, type AdminTarget, findTabForKey } from './console/sections.ts';
import { LoadedView } from './parts/LoadedView.tsx';
import { createAdminSession, formatTimeLeft } from './session/adminSession.ts';
import { UnlockScreen } from './session/UnlockScreen.tsx';
import { AdminTabView, getStartKey } from './tabs/AdminTabView.tsx';

type ConsoleProps = { onClose(): void };

/** The admin console, for the installation's owner only. */
export default function AdminConsole({ onClose }: ConsoleProps) {
  const isOwner = useAuth(({ user }) => user?.role === 'Owner');
  // Closing changes the parent, so it waits for an effect instead of happening during render. An
  // owner who loses the role while the console is open is sent out the same way.
  useEffect(() => {
    if (!isOwner) onClose();
  }, [isOwner, onClose]);
  return isOwner && <Console onClose={onClose} />;
}

const getStatusErrorText = (failure: unknown) =>
  failure instanceof Failure && failure.status === 404
    ? 'The admin console is not available for this account.'
    : getFailureText(failure);

/**
 * Used with `closest`, so a key pressed on an element nested inside an editable block also counts
 * as typing.
 */
const TEXT_FIELDS = 'input, textarea, select, [contenteditable="true"]';

function Console({ onClose }: ConsoleProps) {
  const titleId = useId();
  const panel = useRef<HTMLDivElement>(null);
  const find = useRef<HTMLInputElement>(null);
  // Checks that this account can open the console.
  const status = useLoaded('status', { load: adminApi.adminStatus, getErrorText: getStatusErrorText });
  // Passing the function itself makes React keep the result of its first call, so the session's
  // functions stay the same across renders. The effects below rely on that: a new `lock` on each
  // render would lock the console again each time.
  const [admin] = useState(createAdminSession);
  const { useConsole, run, peek, unlock, lock, tick } = admin;
  const isUnlocked = useConsole(({ session }) => session !== null);
  const note = useConsole(state => state.note);
  // `onCounts` merges a tab's report over these values, so `{ reports: 2 }` alone leaves `files`
  // as it was.
  const [counts, setCounts] = useState<AdminNavCounts>({ reports: 0, files: 0 });
  // `start` is the React key of the tab view, so raising it discards the tab's state and mounts it
  // afresh. Selecting an account sends two keys, `tab` and `select`, so `start` goes from 3 to 4
  // even if Users is already open.
  const [{ target, start }, setShown] = useState<{ target: AdminTarget; start: number }>({
    target: { tab: 'overview' },
    start: 0,
  });

  // Returns `lock` as the cleanup, so closing the console locks it too.
  useEffect(() => lock, [lock]);
  // The focused control disappears with the form or page that is replaced.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the console is locked or unlocked
  useEffect(() => {
    // Browsers move the focus to the body when the focused element is removed. The panel then
    // takes it, which its `tabIndex` of -1 permits; focus that a new control has already claimed
    // is left alone.
    if (document.activeElement === document.body) panel.current?.focus();
  }, [isUnlocked]);
  useEffect(() => {
    if (!isUnlocked) return;
    const timer = setInterval(tick, 1_000);
    return () => clearInterval(timer);
  }, [isUnlocked, tick]);

  // Opening the current tab again keeps its state, unless `next` also selects an account, an address or a filter.
  const go = (next: AdminTarget) =>
    setShown(shown => ({
      target: next,
      start:
        Object.keys(next).length > 1 || getStartKey(next) !== getStartKey(shown.target)
          ? shown.start + 1
          : shown.start,
    }));

  useLayer(panel, {
    onClose,
    onKey(event) {
      const isTyping = event.target instanceof Element && event.target.closest(TEXT_FIELDS);
      // Modifier combinations stay with the browser, and plain digits stay with the text field
      // being typed in.
      if (!isUnlocked || isTyping || event.ctrlKey || event.metaKey || event.altKey) return;
      const tab = findTabForKey(event.key);
      if (event.key === '/') find.current?.focus();
      else if (tab) go({ tab });
      else return;
      // Without this, the slash would also be typed into the find box that has just received the
      // focus. Keys that aren't handled return earlier and keep their default effect.
      event.preventDefault();
    },
  });

  // Both the locked and the unlocked view render this heading, so `aria-labelledby` finds its id
  // in either state.
  const title = (
    <h1 className="heading" id={titleId}>
      Admin console
    </h1>
  );
  const closeButton = (
    <IconButton label="Close admin console" onClick={onClose}>
      <X />
    </IconButton>
  );
  return (
    <Overlay>
      <div
        ref={panel}
        className={joinClasses(styles.console, !isUnlocked && styles.locked)}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        tabIndex={-1}
      >
        <div className="backdrop" aria-hidden="true" />
        {isUnlocked ? (
          <>
            <ConsoleNav
              current={target.tab}
              counts={counts}
              onChoose={tab => go({ tab })}
              head={
                <Head title={title}>
                  <LiveDot />
                  <Countdown useConsole={useConsole} />
                </Head>
              }
            />
            <div className="sheet main">
              <div className={styles.bar}>
                <FindBox run={run} input={find} go={go} />
                <Button onClick={lock}>
                  <Lock />
                  Lock
                </Button>
                {closeButton}
              </div>
              <AdminTabView
                key={start}
                target={target}
                run={run}
                peek={peek}
                go={go}
                onCounts={changed => setCounts(known => ({ ...known, ...changed }))}
              />
            </div>
          </>
        ) : (
          <div className="sheet main">
            <div className={styles.bar}>
              <Head title={title}>Locked · owner only</Head>
              {closeButton}
            </div>
            <LoadedView
              from={status}
              loading={
                <p className={styles.whole} role="status">
                  Checking…
                </p>
              }
            >
              {known => (
                <UnlockScreen
                  status={known}
                  note={note}
                  onUnlocked={unlock}
                  onOpenSecurity={() => {
                    onClose();
                    openDialog('settings', { page: 'account' });
                  }}
                />
              )}
            </LoadedView>
          </div>
        )}
      </div>
    </Overlay>
  );
}

const Head = ({ title, children }: { readonly title: ReactNode; readonly children: ReactNode }) => (
  <header className={styles.head}>
    <ConsoleGlyph />
    <div className="grow">
      {title}
      <small>{children}</small>
    </div>
  </header>
);

/** A separate component, so that only the countdown renders every second. */
function Countdown({ useConsole }: Pick<ReturnType<typeof createAdminSession>, 'useConsole'>) {
  const session = useConsole(state => state.session);
  useClock(1_000);
  return <>Unlocked · locks in {session && formatTimeLeft(session)}</>;
}
