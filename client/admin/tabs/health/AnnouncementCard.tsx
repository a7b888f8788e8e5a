/*
 * Shows the current announcement and a form to publish one or replace it. The card loads the
 * announcement itself, and both publishing and clearing go through one helper that sends the call
 * and then reads the announcement again. What is displayed as live therefore comes from the server
 * and not from the form. The form's text, look and duration are separate local state and are not
 * filled in from the live announcement.
 */
import { type FormEvent, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { adminApi } from '../../adminApi.ts';
import { ActionButton } from '../../parts/ActionButton.tsx';
import { LoadedView } from '../../parts/LoadedView.tsx';
import { Section } from '../../parts/Section.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDateTime } from '../../words/formats.ts';
import styles from './health.module.css';

/**
 * Maps the choice in the list to the hours sent: '168' is 7 × 24, one week. The key 'none' becomes
 * null, for an announcement that stays until it is cleared.
 */
const HOURS = { '1': 1, '6': 6, '24': 24, '72': 72, '168': 168, none: null } as const;

const DURATIONS: readonly { readonly value: keyof typeof HOURS; readonly text: string }[] = [
  { value: '1', text: '1 hour' },
  { value: '6', text: '6 hours' },
  { value: '24', text: '1 day' },
  { value: '72', text: '3 days' },
  { value: '168', text: '1 week' },
  { value: 'none', text: 'Until cleared' },
];

const LEVELS = [
  { value: 'info', text: 'Info' },
  { value: 'warning', text: 'Warning' },
] as const;

/** Edits the banner that everyone sees at the top of the app. */
export function AnnouncementCard({ run }: { readonly run: AdminCall }) {
  const announcement = useLoaded('announcement', {
    load: () => run(adminApi.adminAnnouncement),
    getErrorText: () => 'Could not load the announcement.',
  });
  const [text, setText] = useState('');
  // The type is derived from LEVELS, so adding a level there widens what this state accepts.
  const [level, setLevel] = useState<(typeof LEVELS)[number]['value']>('info');
  const [duration, setDuration] = useState<keyof typeof HOURS>('24');
  const { busy, error, run: act } = useAction();
  // Used both as the button's label and as its busy text. Before the announcement has loaded there
  // is no data, so it reads "Publish".
  const action = announcement.data?.current ? 'Replace' : 'Publish';

  // Reloads after success and failure alike, because a failed response does not prove that the
  // server changed nothing. The rejection still reaches the caller, which shows its own error
  // text: ActionButton for clearing, act for publishing.
  const change = (call: (token: string) => Promise<unknown>) => run(call).finally(announcement.reload);
  const clear = () => change(adminApi.adminClearAnnouncement);
  const publish = async (event: FormEvent) => {
    event.preventDefault();
    // Text made of spaces alone satisfies the field's required attribute, so it is trimmed and
    // tested here as well.
    const sent = text.trim();
    if (!sent) return;
    // The result tells whether the call succeeded. On failure the text stays in the field for
    // another attempt.
    const isPublished = await act({ errorText: 'Could not post the announcement.' }, () =>
      change(token => adminApi.adminSetAnnouncement(token, sent, level, HOURS[duration])),
    );
    // Empties the field unless it was edited during the request. The comparison is with the
    // untrimmed text of the submitting render, so a trailing space does not prevent clearing. The
    // look and duration keep their values for the next announcement.
    if (isPublished) setText(now => (now === text ? '' : now));
  };
  return (
    <Section
      title="Announcement banner"
      className={styles.announcement}
      sub="Shown at the top of the app for everyone signed in, until it ends or they close it."
    >
      <LoadedView from={announcement} loading={null}>
        {({ current }) =>
          current ? (
            <div className={styles.live}>
              <Tag size="large" kind={current.level === 'warning' ? 'warn' : 'ok'}>
                Live
              </Tag>
              <small className="grow">
                {current.until ? `until ${formatDateTime(current.until)}` : 'until you clear it'}
              </small>
              <ActionButton
                size="small"
                label="Clear"
                errorText="Could not clear the announcement."
                act={clear}
              />
              <p>{current.text}</p>
            </div>
          ) : (
            <p className={styles.silent}>No announcement is showing.</p>
          )
        }
      </LoadedView>
      <form onSubmit={publish}>
        <Field
          label="Text (plain, up to 200 characters)"
          placeholder="Maintenance tonight at 22:00, back in 10 minutes"
          maxLength={200}
          required
          value={text}
          onChange={event => setText(event.target.value)}
        />
        <div className={styles.choices}>
          <Select aria-label="Look" lead="Look" value={level} onChange={setLevel} choices={LEVELS} />
          <Select aria-label="For" lead="For" value={duration} onChange={setDuration} choices={DURATIONS} />
          <Button type="submit" kind="primary" size="large" disabled={!text.trim()} busy={busy && action}>
            {action}
          </Button>
        </div>
        {error && <OutcomeLine isError text={error} />}
      </form>
    </Section>
  );
}
