import { type ReactNode, useEffect } from 'react';
import { Contained } from '#ui/notices/Contained.tsx';

type Views = Readonly<Record<string, () => ReactNode>>;

/**
 * Views that can appear above every screen. All of them are always mounted, and each one decides whether it shows anything.
 */
export const Overlays = ({ views }: { views: Views }) =>
  Object.entries(views).map(([name, Overlay]) => (
    <ContainedOverlay key={name}>
      <Overlay />
    </ContainedOverlay>
  ));

/** Hides an overlay that fails to render, and tries again later. */
export const ContainedOverlay = ({ children }: { children: ReactNode }) => (
  <Contained instead={tryAgain => <RetryLater run={tryAgain} />}>{children}</Contained>
);

/** Time until a failed overlay is rendered again. By then, the data that caused the error may have changed. */
const RETRY_MS = 5_000;

function RetryLater({ run }: { run(): void }) {
  useEffect(() => {
    const timer = setTimeout(run, RETRY_MS);
    return () => clearTimeout(timer);
  }, [run]);
  return null;
}
