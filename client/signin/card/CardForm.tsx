import { CircleAlert, Info } from 'lucide-react';
import { type FormEvent, type ReactNode, useEffect, useRef } from 'react';
import { isDesktop } from '#core/platform/platform.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { useScrollIntoView } from '#ui/useScrollIntoView.ts';
import styles from './card.module.css';
import type { CardWork } from './useCardWork.ts';

type CardFormProps = {
  card: CardWork;
  children: ReactNode;
  /** The text of the main button. Without it, there is no button. */
  button?: string;
  disabled?: boolean;
  onSubmit(): Promise<unknown>;
  aboveButton?: ReactNode;
  links?: ReactNode;
};

export function CardForm({ card, children, button, disabled, onSubmit, aboveButton, links }: CardFormProps) {
  const form = useRef<HTMLFormElement>(null);
  useEffect(() => {
    // If nothing has the focus, because the page has just opened or the pressed link has disappeared, focus the first empty
    // field. Not on phones, because the keyboard would cover the card.
    if (!isDesktop || document.activeElement !== document.body) return;
    const empty = form.current?.querySelector<HTMLElement>('input:placeholder-shown');
    (empty ?? form.current?.querySelector('input'))?.focus();
  }, []);

  // On a short screen, the error may be out of view, below the field where the user has pressed Enter. It scrolls into view
  // after every try, even if the text is the same.
  const error = useRef<HTMLDivElement>(null);
  useScrollIntoView(error, card.error !== null && !card.busy);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!card.busy) void card.work(onSubmit);
  };
  return (
    <form ref={form} className={styles.form} onSubmit={submit}>
      {children}
      {card.info && <Banner icon={<Info />}>{card.info}</Banner>}
      {card.error && (
        <Banner ref={error} icon={<CircleAlert />} level="error">
          {card.error}
        </Banner>
      )}
      {aboveButton}
      {button && (
        <Button
          type="submit"
          kind="primary"
          size="large"
          block
          disabled={disabled}
          busy={card.busy && 'Please wait…'}
        >
          {button}
        </Button>
      )}
      {links && <div className={styles.links}>{links}</div>}
    </form>
  );
}
