import { wait } from '#core/async.ts';

const COMPOSED_WITHIN_MS = 5_000;

/** To be told by a text field when a character begins to be composed there, and when that ends. */
export const markComposing = ({ currentTarget, type }: Pick<Event, 'type'> & { currentTarget: Element }) =>
  currentTarget.toggleAttribute('data-composing', type === 'compositionstart');

const isComposing = () => document.activeElement?.hasAttribute('data-composing') === true;

/**
 * Whether the program may change the text that somebody is writing, after a short wait if need be: what is being composed
 * would stand there twice.
 */
export async function mayChangeText(): Promise<boolean> {
  if (isComposing()) {
    const ended = new Promise(resolve =>
      document.addEventListener('compositionend', resolve, { once: true }),
    );
    await Promise.race([ended, wait(COMPOSED_WITHIN_MS)]);
  }
  return !isComposing();
}
