import { type FormEvent, useCallback, useState } from 'react';
import { keptEdits, useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { adminApi } from '../../adminApi.ts';
import { Section } from '../../parts/Section.tsx';
import { TabError } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { adminErrorText, formatDateTime } from '../../words/formats.ts';
import { useLoaded } from '../useLoaded.ts';
import styles from './health.module.css';

const HOURS = { '1': 1, '6': 6, '24': 24, '72': 72, '168': 168, none: null } as const;

const DURATIONS: readonly { readonly value: keyof typeof HOURS; readonly text: string }[] = [
  { value: '1', text: '1 hour' },
  { value: '6', text: '6 hours' },
  { value: '24', text: '1 day' },
  { value: '72', text: '3 days' },
  { value: '168', text: '1 week' },
  { value: 'none', text: 'Until cleared' },
];

const LOOKS = [
  { value: 'info', text: 'Info' },
  { value: 'warning', text: 'Warning' },
] as const;

const NOTHING = { text: '' };
const kept = keptEdits<typeof NOTHING>()('announcement');

/** The banner that everybody sees at the top of the app. */
export function AnnouncementCard({ run }: { readonly run: AdminCall }) {
  // When it cannot be loaded, the card stays as it was.
  const load = useCallback(() => run(adminApi.adminAnnouncement), [run]);
  const { data, reload } = useLoaded(load);
  const current = data?.current;
  const { fields, edit } = useEdit(NOTHING, kept);
  const { text } = fields;
  const [level, setLevel] = useState<'info' | 'warning'>('info');
  const [duration, setDuration] = useState<keyof typeof HOURS>('24');
  const [error, setError] = useState('');

  async function change(call: (token: string) => Promise<unknown>): Promise<boolean> {
    setError('');
    try {
      await run(call);
      await reload();
      return true;
    } catch (failure) {
      setError(adminErrorText(failure));
      return false;
    }
  }
  async function publish(event: FormEvent) {
    event.preventDefault();
    const words = text.trim();
    if (!words) return;
    const isPublished = await change(token =>
      adminApi.adminSetAnnouncement(token, words, level, HOURS[duration]),
    );
    // The next one may have been typed meanwhile.
    if (isPublished && kept.touched.text === text) edit(NOTHING);
  }
  return (
    <Section
      title="Announcement banner"
      className={styles.announcement}
      sub="Shown at the top of the app for everyone signed in, until it ends or they close it."
    >
      {current ? (
        <div className={styles.live}>
          <Tag size="large" kind={current.level === 'warning' ? 'warn' : 'ok'}>
            Live
          </Tag>
          <small className="grow">
            {current.until ? `until ${formatDateTime(current.until)}` : 'until you clear it'}
          </small>
          <Button size="small" onClick={() => change(adminApi.adminClearAnnouncement)}>
            Clear
          </Button>
          <p>{current.text}</p>
        </div>
      ) : (
        <p className={styles.silent}>No announcement is showing.</p>
      )}
      <form onSubmit={publish}>
        <Field
          label="Text (plain, up to 200 characters)"
          placeholder="Maintenance tonight at 22:00, back in 10 minutes"
          maxLength={200}
          required
          value={text}
          onChange={event => edit({ text: event.target.value })}
        />
        <div className={styles.choices}>
          <Select aria-label="Look" lead="Look" value={level} onChange={setLevel} choices={LOOKS} />
          <Select aria-label="For" lead="For" value={duration} onChange={setDuration} choices={DURATIONS} />
          <Button type="submit" kind="primary" size="large" disabled={!text.trim()}>
            {current ? 'Replace' : 'Publish'}
          </Button>
        </div>
        <TabError>{error}</TabError>
      </form>
    </Section>
  );
}
