import { useRef, useState } from 'react';

/**
 * Tracks whether a card is busy, and the info or error text to show. Used by the sign-in card and the e-mail confirmation.
 */
export function useCardWork() {
  const [busy, setBusy] = useState(false);
  const [info, setInfo] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  // Each form has a number. An action keeps the number of the form on which it started, so its outcome
  // isn't shown on a later form.
  const [form, setForm] = useState(0);
  const openForm = useRef(0);
  const workingForm = useRef<number>(undefined);
  const hasFailed = useRef(false);

  const isOpen = () => openForm.current === form;
  /** Wraps a function, so that it does nothing once this form has been replaced. */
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
    showInfo: whileOpen(setInfo),
    showError: whileOpen((text: string | null) => {
      hasFailed.current = text !== null;
      setError(text);
    }),
    /** Replaces this form with another one. Drops the old form's error and running action. */
    replaceForm: whileOpen((nextInfo: string | null = null) => {
      openForm.current += 1;
      setForm(openForm.current);
      setBusy(false);
      setError(null);
      setInfo(nextInfo);
    }),
    /** Runs an action. Does nothing while another one from the same form is running. */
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
          // Clear the last error only after the action. Clearing it earlier would move the pressed button, and a second
          // click would hit something else.
          if (!hasFailed.current) setError(null);
        }
      }
    },
  };
}

export type CardWork = Pick<ReturnType<typeof useCardWork>, 'busy' | 'info' | 'error' | 'work'>;
