import { wait } from '#core/async.ts';

const COMPOSING_TIMEOUT_MS = 5_000;

/** Call this when an input method starts and stops composing a character in a text field. */
export const markComposing = ({ currentTarget, type }: Pick<Event, 'type'> & { currentTarget: Element }) =>
  currentTarget.toggleAttribute('data-composing', type === 'compositionstart');

const isComposing = () => document.activeElement?.hasAttribute('data-composing') === true;

/**
 * Returns true if the app may change the text that the user is typing. Waits a short time while an input method is
 * composing, because the composed character would appear twice.
 */
export async function canChangeText(): Promise<boolean> {
  if (isComposing()) {
    const ended = new Promise(resolve =>
      document.addEventListener('compositionend', resolve, { once: true }),
    );
    await Promise.race([ended, wait(COMPOSING_TIMEOUT_MS)]);
  }
  return !isComposing();
}
