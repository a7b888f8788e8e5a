import { useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { isTypingOutside } from '#ui/layers/focus/isTypingOutside.ts';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { changeProfile } from '../changeProfile.ts';
import styles from '../settings.module.css';

/**
 * State of the form that changes the e-mail address. A new address takes effect once the user has entered the
 * code that was sent to it.
 */
export function useEmailForm() {
  const saved = useAuth(({ user }) => user?.email ?? '');
  const { fields, edit, reset, save: saveFields } = useEdit({ email: saved });
  /** The new address that a code was sent to, or null. */
  const [pending, setPending] = useState<string | null>(null);
  const isPending = pending !== null;
  const email = pending ?? fields.email;
  const [code, setCode] = useState('');
  const { busy, outcome, setOutcome, run } = useAction();
  const address = email.trim();

  const resetForm = () => {
    reset();
    setPending(null);
    setCode('');
  };
  const save = () => run({ errorText: 'Could not update email.' }, change);
  async function change(): Promise<string> {
    if (isPending) {
      useAuth.getState().showUser(await api.confirmEmailChange(code));
      resetForm();
      return 'Email updated and verified.';
    }
    // No code is needed to add a first address, to remove the address, or to change only upper and lower case.
    if (saved && address && address.toLowerCase() !== saved.toLowerCase()) {
      await api.requestEmailChange(address);
      setPending(address);
      return `We sent a code to ${address}. Your email changes once you enter it.`;
    }
    await saveFields(() => changeProfile({ email: address }, 'Could not update email.'));
    resetForm();
    return 'Email updated.';
  }
  return {
    email,
    type(text: string) {
      edit({ email: text });
      setOutcome(null);
    },
    isPending,
    code,
    setCode: (text: string) => setCode(text.replace(/\D/g, '').slice(0, CODE_LENGTH)),
    busy,
    outcome,
    canSave: isPending ? code.length === CODE_LENGTH : address !== saved,
    canRevert: isPending || email !== saved,
    save,
    revert() {
      resetForm();
      setOutcome(null);
    },
  };
}

const CODE_LENGTH = 6;

export function EmailForm({ form }: { form: ReturnType<typeof useEmailForm> }) {
  const { isPending, busy } = form;
  const box = useRef<HTMLFormElement>(null);
  return (
    <section>
      <h3 className="heading">Email</h3>
      <form
        ref={box}
        className={styles.form}
        onSubmit={event => {
          event.preventDefault();
          if (form.canSave) void form.save();
        }}
      >
        <Field
          type="email"
          autoComplete="email"
          aria-label="Email"
          hint="Used for password resets. This is not shown on your profile."
          placeholder="you@example.com"
          value={form.email}
          disabled={isPending}
          // Read-only while saving, because the code goes to the address that was submitted.
          readOnly={busy}
          onChange={event => form.type(event.target.value)}
        />
        {isPending && (
          <Field
            inputMode="numeric"
            autoComplete="one-time-code"
            // Don't take the focus from someone who is typing elsewhere, because this field only appears after a request.
            autoFocus={!isTypingOutside(box.current)}
            aria-label="Email confirmation code"
            placeholder="6-digit code from your new email"
            value={form.code}
            onChange={event => form.setCode(event.target.value)}
          />
        )}
        <div className="row">
          <Button type="submit" busy={busy && 'Updating…'} disabled={!form.canSave}>
            {isPending ? 'Confirm email' : 'Update email'}
          </Button>
          <Button kind="quiet" disabled={busy || !form.canRevert} onClick={form.revert}>
            {isPending ? 'Cancel' : 'Revert email'}
          </Button>
        </div>
        {form.outcome && <OutcomeLine {...form.outcome} />}
      </form>
    </section>
  );
}
