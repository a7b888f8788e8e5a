import { wait } from '#core/async.ts';

const COMPOSING_TIMEOUT_MS = 5_000;

/** Call this when a text field starts and stops composing a character. */
export const markComposing = ({ currentTarget, type }: Pick<Event, 'type'> & { currentTarget: Element }) =>
  currentTarget.toggleAttribute('data-composing', type === 'compositionstart');

const isComposing = () => document.activeElement?.hasAttribute('data-composing') === true;

/**
 * Returns true if the program may change the text that the user is typing. A character that is being composed would appear
 * twice, so this waits a short time for it.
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
