/*
 * Shows the editable details of a watch entry and reports each change to the parent, which holds
 * the values. The only state kept here is text as it was typed, for fields whose stored value
 * differs from their text. Manual titles also get genres and, if they are TV shows, the last
 * watched season and episode; shows from the catalogue get hints about episode tracking instead.
 */
import { useState } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { WATCH_STATUSES } from '../watchOptions.ts';

/**
 * Each call carries only the field that changed. The parent has to merge it into `entry`, or the
 * status, rating and notes would jump back to their old values.
 */
type Edits = Partial<Pick<WatchEntry, 'status' | 'genres' | 'season' | 'episode' | 'rating' | 'notes'>>;

type ProgressFieldsProps = {
  entry: WatchEntry;
  /** Disables everything except the notes, because the user may be writing there. */
  disabled: boolean;
  onEdit(edits: Edits): void;
};

/**
 * The values are text, and the empty one stands for a rating of null. Indexes 0 to 9 become "1" to
 * "10", so "7" is reported as the number 7.
 */
const RATINGS = [
  { value: '', text: 'Not rated' },
  ...Array.from({ length: 10 }, (_, index) => ({ value: `${index + 1}`, text: `${index + 1}/10` })),
];

/** Status, rating and notes. Titles that were added manually have more fields, because the catalogue doesn't know them. */
export function ProgressFields({ entry, disabled, onEdit }: ProgressFieldsProps) {
  const { kind, tmdbId, status, genres, season, episode, rating, notes } = entry;
  // Only null marks a manual title.
  const isManual = tmdbId === null;
  // The text as typed. If it were rebuilt from the genres, the comma in "Drama, " would disappear while the user is typing.
  const [typedGenres, setTypedGenres] = useState<string>();
  // The genre field's 509 characters fit ten genres of 50 and the nine commas between them. Spaces
  // after the commas count towards that limit too.
  return (
    <>
      {kind === 'tv' && !isManual && (
        <p className="hint">Episode actions also save your rating and private notes below.</p>
      )}
      <div>
        <Select
          label="Status"
          aria-label="Watch status"
          disabled={disabled}
          value={status}
          choices={WATCH_STATUSES}
          onChange={chosen => onEdit({ status: chosen })}
        />
        {kind === 'tv' && !isManual && (
          <p className="hint">
            Changing episodes starts Watching, not whole-show Watched. Choose Watched when you consider the
            show finished.
          </p>
        )}
      </div>
      {isManual && (
        <Field
          label="Genres (comma-separated)"
          aria-label="Entry genres"
          aria-labelledby={undefined}
          hint="Up to 10 genres, 50 characters each. Leave empty for Uncategorized."
          maxLength={509}
          readOnly={disabled}
          value={typedGenres ?? (genres ?? []).join(', ')}
          onChange={({ currentTarget: { value } }) => {
            // The typed text is kept as it is, while the parent gets the untrimmed pieces: "Drama,
            // " is reported as "Drama" and a single space. Trimming and dropping blanks is left to
            // the receiver.
            setTypedGenres(value);
            onEdit({ genres: value.split(',') });
          }}
        />
      )}
      {isManual && kind === 'tv' && (
        <>
          <CountField
            label="Last watched season"
            most={1000}
            disabled={disabled}
            value={season}
            onChange={count => onEdit({ season: count })}
          />
          <CountField
            label="Last watched episode"
            most={10_000}
            disabled={disabled}
            value={episode}
            onChange={count => onEdit({ episode: count })}
          />
        </>
      )}
      <Select
        label="Personal rating"
        disabled={disabled}
        value={rating === null ? '' : `${rating}`}
        choices={RATINGS}
        onChange={chosen => onEdit({ rating: chosen ? Number(chosen) : null })}
      />
      <TextArea
        label="Private notes"
        rows={4}
        maxLength={1000}
        value={notes}
        onChange={({ currentTarget: { value } }) => onEdit({ notes: value })}
      />
    </>
  );
}

type CountFieldProps = {
  label: string;
  /**
   * The highest number accepted, itself included.
   */
  most: number;
  disabled: boolean;
  value: number;
  onChange(value: number): void;
};

/** An empty field counts as 0. A value beyond the limits prevents the form from being submitted. */
function CountField({ label, most, value, onChange, disabled }: CountFieldProps) {
  // Undefined until the first input, so the field starts with `value`. From then on the typed text
  // wins, which lets the user empty the field without a 0 appearing at once. A `value` changed
  // from outside is no longer shown after that.
  const [typed, setTyped] = useState<string>();
  return (
    <Field
      label={label}
      type="number"
      inputMode="numeric"
      min={0}
      max={most}
      step={1}
      readOnly={disabled}
      value={typed ?? `${value}`}
      onChange={({ currentTarget }) => {
        // `Number('')` is 0, which covers the empty field. Nothing is clamped: with a maximum of
        // 1000, typing 1200 still reports 1200, and only the form's validation holds it back.
        setTyped(currentTarget.value);
        onChange(Number(currentTarget.value));
      }}
    />
  );
}
