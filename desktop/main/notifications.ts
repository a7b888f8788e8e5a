import type { NotificationRequest } from '#contract/desktop.ts';
import type { NavTarget } from '#contract/navTarget.ts';

/** Messages in the same conversation become one notification with a count if they arrive within this time of each other. */
const BURST_MS = 6_000;

type ShownNotice = { close(): void };

type Shell = {
  isSupported(): boolean;
  show(notice: {
    readonly title: string;
    readonly body: string;
    readonly silent: boolean;
    onClick(): void;
  }): ShownNotice;
};

type Burst = { readonly count: number; readonly timer: NodeJS.Timeout; readonly notice: ShownNotice };

/** Messages without a known conversation are counted together. */
function getBurstKey(target: NavTarget | null | undefined): string {
  if (target?.type === 'channel' && target.channelId) return `channel:${target.channelId}`;
  if (target?.type === 'dm' && target.conversationId) return `dm:${target.conversationId}`;
  return 'misc';
}

/** Returns a function that shows the page's notifications. `activate` opens the target of a clicked notification. */
export function notifications(shell: Shell, activate: (target: NavTarget | null) => void) {
  const bursts = new Map<string, Burst>();

  function close(notice: ShownNotice): void {
    try {
      notice.close();
    } catch {
      // The system has already closed the notification.
    }
  }

  return function show({ title, body, silent, target, isMessage }: NotificationRequest): void {
    if (!shell.isSupported()) return;
    const key = getBurstKey(target);
    const last = bursts.get(key);
    const count = isMessage ? (last?.count ?? 0) + 1 : 1;
    // Other notifications, such as calls and summaries, keep their text. After them, the count starts again.
    clearTimeout(last?.timer);
    bursts.delete(key);
    if (last && isMessage) close(last.notice);
    try {
      const notice = shell.show({
        title: title || 'Quorvel',
        body: count > 1 ? `${count} new messages` : (body ?? ''),
        silent: silent === true || count > 1,
        onClick: () => activate(target ?? null),
      });
      if (isMessage)
        bursts.set(key, { count, notice, timer: setTimeout(() => bursts.delete(key), BURST_MS) });
    } catch (error) {
      console.error('Could not show a notification', error);
    }
  };
}
