import { useTemporary } from '../time/useTemporary.ts';

const COPIED_MS = 1_500;

/** Copies a text, and tells for a moment that it has. Gives whether it could: a clipboard that refuses changes nothing. */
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
