/*
 * Renders the fields for topic, start, frequency, description and cover picture. It keeps no
 * state: values come from the form, and each change goes up as a partial form that the wizard
 * merges. Picking a picture is the exception, since it goes to `cover.pick` and reaches the form
 * after the upload.
 */
import type { ServerEvent } from '#contract/places/events.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { localToday } from '#core/text/format.ts';
import { DateField } from '#ui/controls/dates/DateField.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { FilePicker } from '#ui/controls/files/FilePicker.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { EVENT_FREQUENCIES, type EventForm, getTimeChoices, type Problem, toEventForm } from './eventForm.ts';
import styles from './wizard.module.css';

type InfoStepProps = {
  form: EventForm;
  /**
   * Used for the time choices, not for the field values, which come from `form`.
   */
  existing: ServerEvent | undefined;
  cover: {
    /** Undefined if nothing is being uploaded. */
    readonly progress: number | undefined;
    pick(kind: 'cover', picture: File): void;
  };
  /**
   * Undefined if the field has no problem. Topic, start and cover ask for theirs here.
   */
  getError(field: Problem['at']): string | undefined;
  onChange(change: Partial<EventForm>): void;
};

/**
 * The time choices are built from the event's original time, not the selected one. An event at
 * 10:15 keeps 10:15 on offer among the half hours even after the user selects 11:00, so the choice
 * can be undone.
 */
export function InfoStep({ form, existing, cover, getError, onChange }: InfoStepProps) {
  const { name, date, time, frequency, description, coverImageUrl } = form;
  // Shown while nothing is uploading. Removing the picture sets the URL to null, which brings back
  // “Upload”.
  const coverButton = coverImageUrl ? 'Change Cover Image' : 'Upload Cover Image';
  return (
    <>
      <p>Fill out the details of your event.</p>
      <Field
        label="Event Topic"
        className={styles.required}
        aria-required
        error={getError('name')}
        autoFocus
        maxLength={100}
        placeholder="What's your event?"
        value={name}
        onChange={event => onChange({ name: event.target.value })}
      />
      <div className={styles.start}>
        <DateField
          label="Start Date"
          size="small"
          className={styles.required}
          error={getError('start')}
          value={date}
          today={localToday()}
          onChange={value => onChange({ date: value })}
        />
        <Select
          label="Start Time"
          size="small"
          className={styles.required}
          value={time}
          choices={getTimeChoices(toEventForm(existing).time)}
          onChange={value => onChange({ time: value })}
        />
        <Select
          label="Event Frequency"
          size="small"
          className={styles.required}
          value={frequency}
          choices={EVENT_FREQUENCIES}
          onChange={value => onChange({ frequency: value })}
        />
      </div>
      <TextArea
        label="Description"
        rows={3}
        maxLength={1000}
        placeholder="Tell people a little more about your event. New lines and links are supported."
        value={description}
        onChange={event => onChange({ description: event.target.value })}
      />
      <FilePicker
        label="Cover Image"
        hint="We recommend an image that’s at least 800px wide and 320px tall."
        error={getError('cover')}
        accept="image/*"
        button={cover.progress === undefined ? coverButton : 'Uploading…'}
        progress={cover.progress}
        preview={coverImageUrl ? getMediaUrl(coverImageUrl) : undefined}
        onPick={picture => cover.pick('cover', picture)}
        onRemove={() => onChange({ coverImageUrl: null })}
      />
    </>
  );
}
