import { useRef, useState } from 'react';

/** What a card is doing, and what it has to say about it. */
export function useCardWork() {
  const [busy, setBusy] = useState(false);
  const [info, setInfo] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  // Counts the forms. An action that began on an earlier form has that number, and its outcome is not shown on this one.
  const [form, setForm] = useState(0);
  const openForm = useRef(0);
  const workingForm = useRef<number>(undefined);
  const hasFailed = useRef(false);

  const isOpen = () => openForm.current === form;
  /** For what may only happen while the form that asks for it is still open. */
  const whileOpen =
    <Args extends readonly unknown[]>(act: (...args: Args) => void) =>
    (...args: Args) => {
      if (isOpen()) act(...args);
    };
  return {
    busy,
    info,
    error,
    isOpen,
    whileOpen,
    tell: whileOpen(setInfo),
    fail: whileOpen((text: string | null) => {
      hasFailed.current = text !== null;
      setError(text);
    }),
    /** Another form follows: errors and actions of the last one are dropped. */
    leave: whileOpen((news: string | null = null) => {
      openForm.current += 1;
      setForm(openForm.current);
      setBusy(false);
      setError(null);
      setInfo(news);
    }),
    /** Runs an action, during which the form begins no other. */
    async work(action: () => Promise<unknown>) {
      if (!isOpen() || workingForm.current === form) return;
      workingForm.current = form;
      hasFailed.current = false;
      setBusy(true);
      try {
        await action();
      } finally {
        if (workingForm.current === form) workingForm.current = undefined;
        if (isOpen()) {
          setBusy(false);
          // Not before the end: the pressed button would move, and a second click hit what is below it.
          if (!hasFailed.current) setError(null);
        }
      }
    },
  };
}

export type CardWork = Pick<ReturnType<typeof useCardWork>, 'busy' | 'info' | 'error' | 'work'>;
