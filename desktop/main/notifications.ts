import type { NotificationRequest } from '#contract/desktop.ts';
import type { NavTarget } from '#contract/navTarget.ts';

/** Messages of one conversation that follow each other within this time become one notice that counts them. */
const RUN_MS = 6_000;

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

type Run = { readonly count: number; readonly timer: NodeJS.Timeout; readonly notice: ShownNotice };

/** Messages whose conversation is not known share one run. */
function runOf(target: NavTarget | null | undefined): string {
  if (target?.type === 'channel' && target.channelId) return `channel:${target.channelId}`;
  if (target?.type === 'dm' && target.conversationId) return `dm:${target.conversationId}`;
  return 'misc';
}

/** Shows the page's notifications. `activate` brings up what a clicked one is about. */
export function notifications(shell: Shell, activate: (target: NavTarget | null) => void) {
  const runs = new Map<string, Run>();

  function close(notice: ShownNotice): void {
    try {
      notice.close();
    } catch {
      // The system has closed it already.
    }
  }

  return function show({ title, body, silent, target, isMessage }: NotificationRequest): void {
    if (!shell.isSupported()) return;
    const key = runOf(target);
    const last = runs.get(key);
    const count = isMessage ? (last?.count ?? 0) + 1 : 1;
    // Everything else, such as a call or a summary, keeps its words, and what comes after it is counted anew.
    clearTimeout(last?.timer);
    runs.delete(key);
    if (last && isMessage) close(last.notice);
    try {
      const notice = shell.show({
        title: title || 'Quorvel',
        body: count > 1 ? `${count} new messages` : (body ?? ''),
        silent: silent === true || count > 1,
        onClick: () => activate(target ?? null),
      });
      if (isMessage) runs.set(key, { count, notice, timer: setTimeout(() => runs.delete(key), RUN_MS) });
    } catch (error) {
      console.error('Could not show a notification', error);
    }
  };
}
