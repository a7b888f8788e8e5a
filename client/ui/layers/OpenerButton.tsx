import { type ComponentProps, type ReactNode, useState } from 'react';
import { IconButton } from '../controls/IconButton.tsx';

type OpenerButtonProps = Omit<ComponentProps<typeof IconButton>, 'onClick'> & {
  opens?: 'dialog' | 'menu';
  /** Renders the popover or menu. `at` is the button. */
  panel(at: Element, close: () => void): ReactNode;
};

/** An icon button that opens and closes a popover or menu. */
export function OpenerButton({ opens = 'dialog', panel, ...button }: OpenerButtonProps) {
  const [openAt, setOpenAt] = useState<Element | null>(null);
  return (
    <>
      <IconButton
        {...button}
        aria-haspopup={opens}
        aria-expanded={openAt !== null}
        onClick={event => setOpenAt(openAt ? null : event.currentTarget)}
      />
      {openAt && panel(openAt, () => setOpenAt(null))}
    </>
  );
}
