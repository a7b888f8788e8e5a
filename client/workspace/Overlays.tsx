import { type ReactNode, useEffect } from 'react';
import { Contained } from '#ui/notices/Contained.tsx';

type Views = Readonly<Record<string, () => ReactNode>>;

/** What may appear over every screen. Each view is always there, and decides itself whether it shows anything. */
export const Overlays = ({ views }: { views: Views }) =>
  Object.entries(views).map(([name, Overlay]) => (
    <ContainedOverlay key={name}>
      <Overlay />
    </ContainedOverlay>
  ));

/** What appears by itself and cannot be drawn is left out, until the next comes. */
export const ContainedOverlay = ({ children }: { children: ReactNode }) => (
  <Contained instead={tryAgain => <Later run={tryAgain} />}>{children}</Contained>
);

/** By then, what could not be drawn may have gone. */
const AGAIN_MS = 5_000;

function Later({ run }: { run(): void }) {
  useEffect(() => {
    const timer = setTimeout(run, AGAIN_MS);
    return () => clearTimeout(timer);
  }, [run]);
  return null;
}
