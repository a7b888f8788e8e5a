import type { ComponentProps, ReactNode } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';

type ActionButtonProps = Omit<ComponentProps<typeof Button>, 'busy' | 'children' | 'onClick'> & {
  readonly icon?: ReactNode;
  readonly label: string;
  /** Used in the toast if the action fails after the user has left. See `useAction`. */
  readonly errorText?: string;
  act(): Promise<unknown>;
};

/** Runs an action without asking for confirmation. Errors appear beside the button. */
export function ActionButton({ icon, label, errorText, act, ...rest }: ActionButtonProps) {
  const { busy, error, run } = useAction();
  return (
    <>
      <Button {...rest} busy={busy && label} onClick={() => run({ errorText }, act)}>
        {icon}
        {label}
      </Button>
      {error && <OutcomeLine isError text={error} />}
    </>
  );
}
