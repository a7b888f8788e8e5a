import { useTemporary } from '../time/useTemporary.ts';

const COPIED_MS = 1_500;

/** Copies a text. `isCopied` is true for a moment afterwards. `copy` resolves to false if the browser doesn't allow it. */
export function useCopied(shownForMs = COPIED_MS) {
  const [isCopied = false, show] = useTemporary<boolean>(shownForMs);
  const copy = (text: string) =>
    navigator.clipboard?.writeText(text).then(
      () => {
        show(true);
        return true;
      },
      () => false,
    );
  return { isCopied, copy };
}
