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
  /** The fields. */
  children: ReactNode;
  /** What the main button says; without it there is nothing to send. */
  button?: string;
  disabled?: boolean;
  onSubmit(): Promise<unknown>;
  aboveButton?: ReactNode;
  /** Other ways to go on. */
  links?: ReactNode;
};

/** The form of a card: fields, what there is to say, the main button, and the ways out. */
export function CardForm({ card, children, button, disabled, onSubmit, aboveButton, links }: CardFormProps) {
  const form = useRef<HTMLFormElement>(null);
  useEffect(() => {
    // At the start, and when the link that led here is gone, nothing has the focus: typing begins in the first empty
    // field. On phones that would push the keyboard over the card.
    if (!isDesktop || document.activeElement !== document.body) return;
    const empty = form.current?.querySelector<HTMLElement>('input:placeholder-shown');
    (empty ?? form.current?.querySelector('input'))?.focus();
  }, []);

  // On a low screen it stands below the field whose Enter key was pressed. After another try, it may say the same.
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
