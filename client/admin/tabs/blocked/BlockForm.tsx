/*
 * Takes an address or range, an optional reason and a duration, and sends them as one block
 * request. The owner of the list passes a callback that runs once the request settles, so the list
 * can be loaded again. Fields stay editable during sending, which is why they are cleared with a
 * comparison and not outright.
 */
import { type FormEvent, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { adminApi } from '../../adminApi.ts';
import type { AdminCall } from '../../session/adminSession.ts';
import styles from './blocked.module.css';

/**
 * Maps the choice in the list to the number of days sent. The key 'none' becomes null, a block
 * with no end date.
 */
const DAYS = { '1': 1, '7': 7, '30': 30, '365': 365, none: null } as const;

const DURATIONS: readonly { readonly value: keyof typeof DAYS; readonly text: string }[] = [
  { value: '1', text: '1 day' },
  { value: '7', text: '7 days' },
  { value: '30', text: '30 days' },
  { value: '365', text: '1 year' },
  { value: 'none', text: 'No end' },
];

type BlockFormProps = { readonly run: AdminCall; onBlocked(): void };

export function BlockForm({ run, onBlocked }: BlockFormProps) {
  const [address, setAddress] = useState('');
  const [reason, setReason] = useState('');
  const [duration, setDuration] = useState<keyof typeof DAYS>('30');
  const { busy, error, run: act } = useAction();

  async function block(event: FormEvent<HTMLFormElement>) {
    // Stops the browser from submitting the form itself, which would reload the page.
    event.preventDefault();
    // The empty form disables the button, so move the focus from the button to the field.
    event.currentTarget.querySelector('input')?.focus();
    // Spaces around the address are dropped for sending, while the state keeps the text as typed.
    const range = address.trim();
    if (!range) return;
    // finally runs the callback after a failure too, because a request whose response was lost may
    // still have added the block. It passes the rejection on, so act can still report the error.
    const isBlocked = await act({ errorText: 'Could not block this address.' }, () =>
      run(token => adminApi.adminBlockAddress(token, range, reason.trim(), DAYS[duration])).finally(
        onBlocked,
      ),
    );
    // After a failure the fields keep their text for another try.
    if (!isBlocked) return;
    // Clears the field if it still holds what was submitted. Text changed during the request
    // differs from the captured value and stays. The comparison uses the untrimmed text, since
    // that is what the state holds.
    setAddress(now => (now === address ? '' : now));
    setReason(now => (now === reason ? '' : now));
  }
  return (
    <form className={`card ${styles.form}`} onSubmit={block}>
      <Field
        label="Address or range"
        placeholder="203.0.113.7 or 203.0.113.0/24"
        maxLength={50}
        required
        autoComplete="off"
        spellCheck={false}
        value={address}
        onChange={event => setAddress(event.target.value)}
      />
      <Field
        label="Reason"
        placeholder="Optional, kept in the audit log"
        maxLength={200}
        value={reason}
        onChange={event => setReason(event.target.value)}
      />
      <Select label="For" value={duration} onChange={setDuration} choices={DURATIONS} />
      <Button type="submit" kind="danger" size="large" disabled={!address.trim()} busy={busy && 'Block'}>
        Block
      </Button>
      <p className="hint">
        A blocked address gets nothing from Quorvel: no sign-in, no chat, no files. Your own address,
        Cloudflare and anything wider than a /16 cannot be blocked. Addresses appear in the Audit log next to
        each event.
      </p>
      {error && <OutcomeLine isError text={error} />}
    </form>
  );
}
