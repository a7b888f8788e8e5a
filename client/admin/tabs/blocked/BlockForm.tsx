import { type FormEvent, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { useSendField } from '#parts/forms/useSendField.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { adminApi } from '../../adminApi.ts';
import type { AdminCall } from '../../session/adminSession.ts';
import styles from './blocked.module.css';

const DAYS = { '1': 1, '7': 7, '30': 30, '365': 365, none: null } as const;

const DURATIONS: readonly { readonly value: keyof typeof DAYS; readonly text: string }[] = [
  { value: '1', text: '1 day' },
  { value: '7', text: '7 days' },
  { value: '30', text: '30 days' },
  { value: '365', text: '1 year' },
  { value: 'none', text: 'No end' },
];

const NOTHING = { text: '', reason: '' };

type BlockFormProps = { readonly run: AdminCall; onBlocked(): void };

export function BlockForm({ run, onBlocked }: BlockFormProps) {
  const [duration, setDuration] = useState<keyof typeof DAYS>('30');
  const { error, run: act } = useAction();
  const { fields, isEmpty, isSending, edit, quote, submit } = useSendField('address to block', NOTHING, {
    run: act,
    press: ({ text }) => ({ actionName: `Blocking ${text.trim()}` }),
    send: ({ text, reason }) =>
      run(token => adminApi.adminBlockAddress(token, text.trim(), reason.trim(), DAYS[duration])).finally(
        onBlocked,
      ),
  });

  function block(event: FormEvent<HTMLFormElement>) {
    // Submitting clears the form. That disables the button, so move the focus from the button to the field.
    event.currentTarget.querySelector('input')?.focus();
    void submit(event);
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
        hint={quote}
        value={fields.text}
        onChange={event => edit({ text: event.target.value })}
      />
      <Field
        label="Reason"
        placeholder="Optional, kept in the audit log"
        maxLength={200}
        value={fields.reason}
        onChange={event => edit({ reason: event.target.value })}
      />
      <Select label="For" value={duration} onChange={setDuration} choices={DURATIONS} />
      <Button
        type="submit"
        kind="danger"
        size="large"
        disabled={isEmpty && !isSending}
        busy={isSending && 'Block'}
      >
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
