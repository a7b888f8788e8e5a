import type { ComponentProps, ReactNode } from 'react';
import { type Press, useAction } from '#core/asking/useAction.ts';
import { pressOnce } from '#core/presses.ts';
import { Button } from '#ui/controls/Button.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';

type ActButtonProps = Omit<ComponentProps<typeof Button>, 'busy' | 'children' | 'onClick'> & {
  readonly icon?: ReactNode;
  readonly label: string;
  /** Names it for a late failure. See `useAction`. */
  readonly deed: Press['deed'];
  act(): Promise<unknown>;
};

/** A button that acts at once, without a question, and once for a double click. What went wrong stands beside it. */
export function ActButton({ icon, label, deed, act, ...rest }: ActButtonProps) {
  const { busy, error, run } = useAction();
  return (
    <>
      <Button {...rest} busy={busy && label} onClick={() => pressOnce(label, () => run({ deed }, act))}>
        {icon}
        {label}
      </Button>
      {error && <OutcomeLine isError text={error} />}
    </>
  );
}
