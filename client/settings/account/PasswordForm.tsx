/*
 * Changes the password and then signs the user out. usePasswordForm holds the three typed values
 * and the action, and PasswordForm only draws them, so the typed text belongs to whichever
 * component calls the hook. Saving checks the new password on this side, sends it, and logs out
 * once the request has succeeded.
 */
import { useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { Failure } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { PasswordField } from '#ui/controls/PasswordField.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from '../settings.module.css';

/**
 * Also defines the field names that type accepts. FIELDS must use the same ones to read typed.
 */
const EMPTY = { current: '', next: '', again: '' };
const MIN_LENGTH = 8;
const MAX_LENGTH = 128;

export function usePasswordForm() {
  const [typed, setTyped] = useState(EMPTY);
  const { busy, outcome, run } = useAction();
  const save = () =>
    run({ errorText: 'Could not change password.' }, async () => {
      // Both checks throw inside run before anything is sent, so they take the same path as a
      // failed request. Lengths 8 and 128 are accepted, 7 and 129 are not.
      if (typed.next.length < MIN_LENGTH || typed.next.length > MAX_LENGTH)
        throw new Failure('refused', 'New password must be 8-128 characters.');
      if (typed.next !== typed.again) throw new Failure('refused', 'New passwords do not match.');
      await api.changePassword(typed.current, typed.next);
      // Reached only if the change succeeded, because a rejection above skips it.
      await useAuth.getState().logout();
    });
  return {
    typed,
    // Updates from the latest state, so two edits in one batch don't overwrite each other.
    type: (field: keyof typeof EMPTY, text: string) => setTyped(known => ({ ...known, [field]: text })),
    busy,
    outcome,
    save,
  };
}

const FIELDS = [
  ['current', 'Current password', 'current-password'],
  ['next', 'New password', 'new-password'],
  ['again', 'Confirm new password', 'new-password'],
] as const;

export const PasswordForm = ({ form }: { form: ReturnType<typeof usePasswordForm> }) => (
  <section>
    <h3 className="heading">Change password</h3>
    <form
      className={styles.form}
      onSubmit={event => {
        event.preventDefault();
        void form.save();
      }}
    >
      <p className="hint">Changing your password signs you out on all devices, including this one.</p>
      {FIELDS.map(([field, name, autoComplete]) => (
        <PasswordField
          key={field}
          aria-label={name}
          placeholder={name}
          autoComplete={autoComplete}
          value={form.typed[field]}
          onChange={event => form.type(field, event.target.value)}
        />
      ))}
      {form.outcome && <OutcomeLine {...form.outcome} />}
      <Button type="submit" busy={form.busy && 'Updating…'}>
        Update password
      </Button>
    </form>
  </section>
);
