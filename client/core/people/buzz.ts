import { create } from 'zustand';
import type { BuzzEvent } from '#contract/chat/direct.ts';
import { ignoreFailure } from '../async.ts';
import { command } from '../hub/commands.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { notifyDesktop } from '../notifications/notify.ts';
import { useSettings } from '../settings/settings.ts';
import { sounds } from '../sounds/sounds.ts';
import { canNotifyUser } from './blocks.ts';

type Buzz = {
  /** The last buzz, while it is shown. */
  readonly incoming: BuzzEvent | null;
  start(): () => void;
  send(conversationId: string): Promise<void>;
  buzzBack(): void;
  dismiss(): void;
};

const SHOWN_MS = 5_000;
const SHAKE_MS = 650;
const SHAKE_CLASS = 'buzz-shake';

let dismissTimer: ReturnType<typeof setTimeout> | undefined;
let shakeTimer: ReturnType<typeof setTimeout> | undefined;

const appRoot = () => document.querySelector<HTMLElement>('.app-root');

function shakeApp(): void {
  const root = appRoot();
  if (!root) return;
  root.classList.remove(SHAKE_CLASS);
  // Forces a reflow, so that an animation that is still running restarts.
  void root.offsetWidth;
  root.classList.add(SHAKE_CLASS);
  clearTimeout(shakeTimer);
  shakeTimer = setTimeout(() => root.classList.remove(SHAKE_CLASS), SHAKE_MS);
}

/** Lets friends nudge each other with a sound, a shaking window and a short notice. */
export const useBuzz = create<Buzz>()((set, get) => {
  function receive(buzz: BuzzEvent): void {
    // The server sends the buzz to both people.
    if (!canNotifyUser(buzz.from.id) || !useSettings.getState().buzzNotifications) return;
    sounds.buzz();
    shakeApp();
    notifyDesktop({ title: `${buzz.from.displayName} buzzed you!`, body: "🔔 They're waiting for you" });
    set({ incoming: buzz });
    clearTimeout(dismissTimer);
    dismissTimer = setTimeout(get().dismiss, SHOWN_MS);
  }

  return {
    incoming: null,
    start: () => subscribeHubEvents({ DirectBuzzReceived: receive }),
    send: command('BuzzDirect'),
    buzzBack() {
      const { incoming, send, dismiss } = get();
      if (incoming) void ignoreFailure(send(incoming.conversationId), 'a buzz is only for the moment');
      dismiss();
    },
    dismiss() {
      clearTimeout(dismissTimer);
      set({ incoming: null });
    },
  };
});

useSettings.subscribe((now, before) => {
  if (!before.buzzNotifications || now.buzzNotifications) return;
  useBuzz.getState().dismiss();
  appRoot()?.classList.remove(SHAKE_CLASS);
});
