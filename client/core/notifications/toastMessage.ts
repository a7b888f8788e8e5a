import { create } from 'zustand';
import { getFailureKind, getFailureText } from '../requests/failure.ts';

/** A notice about something the user may have missed, such as a deleted channel. */
export type ToastMessage = {
  readonly title: string;
  readonly text: string;
};

/** The current toast, until the user has read it. */
export const useToastMessage = create<{ readonly message: ToastMessage | null }>()(() => ({ message: null }));

export const showToast = (message: ToastMessage | null): void => useToastMessage.setState({ message });

/**
 * Only one toast fits on screen, but a lost connection can make several actions fail together. Each failure stays here
 * until it was read, even if another toast replaces it.
 */
const waitingFailures: ToastMessage[] = [];
const showNextFailure = () => {
  const [next] = waitingFailures;
  if (next) showToast(next);
};
useToastMessage.subscribe(({ message }, before) => {
  if (message !== null) return;
  if (before.message === waitingFailures[0]) waitingFailures.shift();
  showNextFailure();
});

/**
 * Shows a toast if an action fails after the user has left its view, because they assume that it worked.
 * `actionName` starts with an -ing verb, as in "Blocking Sam": the title reads "Blocking Sam didn't work", or
 * "Blocking Sam may not have worked".
 */
export function showLateFailure(actionName: string, failure: unknown, text = getFailureText(failure)): void {
  const title = `${actionName} ${getFailureKind(failure) === 'unknown' ? 'may not have worked' : "didn't work"}`;
  const { message } = useToastMessage.getState();
  if ([message, ...waitingFailures].some(toast => toast?.title === title)) return;
  waitingFailures.push({ title, text });
  if (message === null) showNextFailure();
}

const GONE = {
  channel: 'you no longer have access',
  conversation: 'you no longer have access',
  server: "you're no longer a member",
};

/** Returns the toast for a channel, conversation or server that was deleted or that the user can no longer see. */
export const getRemovedToast = (what: keyof typeof GONE, name = `That ${what}`): ToastMessage => ({
  title: `${name} is no longer available`,
  text: `It was deleted, or ${GONE[what]}.`,
});
