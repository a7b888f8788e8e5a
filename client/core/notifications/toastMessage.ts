import { create } from 'zustand';
import { getFailureText } from '../requests/failure.ts';

/** A notice about something the user may have missed, such as a deleted channel. */
export type ToastMessage = {
  readonly title: string;
  readonly text: string;
};

/** The current toast, until the user has read it. */
export const useToastMessage = create<{ readonly message: ToastMessage | null }>()(() => ({ message: null }));

export const showToast = (message: ToastMessage | null): void => useToastMessage.setState({ message });

/**
 * Shows a toast if an action fails after the user has left its view, because they assume that it worked. `errorText` says
 * what failed, such as "Could not remove Maya."
 */
export const showLateFailure = (errorText: string, failure: unknown): void =>
  showToast({ title: errorText, text: getFailureText(failure, '') });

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
