import { create } from 'zustand';
import type { NavTarget } from '#contract/navTarget.ts';
import type { RepliedMessage } from '../messages/conversation.ts';
import { getFailureKind, getFailureText } from '../requests/failure.ts';

/** Where news leads: on a channel's page, into a thread, too. */
export type ToastTarget = NavTarget & { readonly thread?: RepliedMessage };

/** A notice about something that changed without the user, such as a deleted channel. */
export type ToastMessage = {
  readonly title: string;
  readonly text: string;
  /** The conversation it is about. What is half written there can be copied. */
  readonly chatId?: string | null;
  readonly target?: ToastTarget;
};

/** The last piece of news, until it has been read. */
export const useToastMessage = create<{ readonly news: ToastMessage | null }>()(() => ({ news: null }));

export const showToast = (news: ToastMessage | null): void => useToastMessage.setState({ news });

/**
 * There is room for one toast, and a line that breaks lets several things fail at once. Each stays here until it was read:
 * other news may take its place.
 */
const lateFailures: ToastMessage[] = [];
const tellNextFailure = () => {
  const [next] = lateFailures;
  if (next) showToast(next);
};
useToastMessage.subscribe(({ news }, before) => {
  if (news !== null) return;
  if (before.news === lateFailures[0]) lateFailures.shift();
  tellNextFailure();
});

/**
 * For someone who left the view before an action failed, and assumes that it worked. `actionName` starts with an -ing verb, as in
 * "Blocking Sam": the title reads "Blocking Sam failed", or "Blocking Sam may have failed".
 */
export function showLateFailure(actionName: string, failure: unknown, text = getFailureText(failure)): void {
  const title = `${actionName} ${getFailureKind(failure) === 'unknown' ? 'may have failed' : 'failed'}`;
  const { news } = useToastMessage.getState();
  if ([news, ...lateFailures].some(told => told?.title === title)) return;
  lateFailures.push({ title, text });
  if (news === null) tellNextFailure();
}

const GONE = {
  channel: 'you no longer have access',
  conversation: 'you no longer have access',
  server: "you're no longer a member",
};

/** The notice for a channel, conversation or server that is gone, or that this user may not see. */
export const getRemovedToast = (what: keyof typeof GONE, name = `That ${what}`): ToastMessage => ({
  title: `${name} is no longer available`,
  text: `It was deleted, or ${GONE[what]}.`,
});
