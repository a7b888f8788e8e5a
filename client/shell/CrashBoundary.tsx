/*
 * Catches errors thrown while the views inside it render, and replaces them with a message and a
 * restart button. A counter kept outside the component decides whether it also restarts by itself
 * after a pause, which stops an endless loop of crashes.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { reloadApp } from '#core/platform/reloadApp.ts';
import { Button } from '#ui/controls/Button.tsx';
import { LitLogo } from './BootSplash.tsx';
import { allowCrashRestart } from './crashRestart.ts';
import styles from './splash.module.css';

/** Long enough to read the text. */
const RESTART_AFTER_MS = 2_600;

/** Restarts the app when a view throws an unexpected error. */
export class CrashBoundary extends Component<{ children: ReactNode }> {
  /**
   * `willAutoRestart` starts as true for the first render after a crash, which comes before
   * `componentDidCatch` has asked the counter.
   */
  override state = { crashed: false, willAutoRestart: true };
  private restartTimer: ReturnType<typeof setTimeout> | undefined;

  static getDerivedStateFromError() {
    return { crashed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    console.error('[Quorvel] Unhandled UI error:', error, componentStack);
    // Asking also counts the crash, so this must run just once for each one.
    const willAutoRestart = allowCrashRestart();
    this.setState({ willAutoRestart });
    if (willAutoRestart) this.restartTimer = setTimeout(reloadApp, RESTART_AFTER_MS);
  }

  override componentWillUnmount() {
    // Without this, a boundary that is already gone would still reload the app.
    clearTimeout(this.restartTimer);
  }

  override render() {
    if (!this.state.crashed) return this.props.children;
    return (
      <main className={`${styles.splash} ${styles.crashed}`}>
        <div className="backdrop" aria-hidden="true" />
        <LitLogo />
        <div role="alert">
          <h1 className="heading">Something went wrong</h1>
          <p className="muted">
            {this.state.willAutoRestart
              ? 'Quorvel hit a snag and is restarting…'
              : 'Quorvel keeps running into a problem. Try restarting manually.'}
          </p>
        </div>
        <Button kind="primary" onClick={reloadApp}>
          Restart now
        </Button>
      </main>
    );
  }
}
