/*
 * Renders three cards that edit one shared `EditedExtras` object. None of them keeps a copy: a
 * change is sent up as a whole new object, spread from the `value` of the current render with one
 * field replaced, and comes back through the props. Local state covers only what isn't saved,
 * namely the open emoji picker and the playing song.
 */
import { Play } from 'lucide-react';
import { useState } from 'react';
import { getMoodDisplay } from '#core/people/moodDisplay.ts';
import { MOODS } from '#core/people/moods.ts';
import { NOW_PLACEHOLDERS, NOW_TYPES } from '#core/people/nowText.ts';
import type { EditedExtras } from '#core/people/profileExtras.ts';
import { THEME_SONG_EXAMPLE, themeSongEmbedUrl, themeSongSource } from '#core/people/themeSong.ts';
import { MoodEmoji } from '#parts/profile/MoodEmoji.tsx';
import { SongPlayer } from '#parts/profile/SongPlayer.tsx';
import ReactionPicker from '#parts/ReactionPicker.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Chip } from '#ui/controls/Chip.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { EditorHead } from './EditorHead.tsx';
import styles from './profileEditor.module.css';

type EditorProps = {
  value: EditedExtras;
  onChange(value: EditedExtras): void;
};

/**
 * Limits the status text and the song title. It applies to the text as typed, so spaces at the
 * ends count, too.
 */
const MAX_LENGTH = 80;

/** Edits the user's mood, what they are doing and their song. The page around it saves the changes. */
export const ProfileExtrasEditor = (props: EditorProps) => (
  <>
    <MoodEditor {...props} />
    <NowEditor {...props} />
    <SongEditor {...props} />
  </>
);

/**
 * A mood is null, the id of a named mood, or an emoji from the picker. Clicking the chosen named
 * mood again clears it, just as "None" does.
 */
function MoodEditor({ value, onChange }: EditorProps) {
  const { mood } = value;
  // Holds the clicked chip itself, because the picker is anchored to it. Null means that the
  // picker is closed.
  const [pickerAt, setPickerAt] = useState<Element | null>(null);
  const choose = (chosen: string | null) => onChange({ ...value, mood: chosen });
  // Also false for null, so the chip for other emoji has to check for null as well, or it would
  // look pressed together with "None".
  const isNamed = MOODS.some(({ id }) => id === mood);
  return (
    <Card className={styles.editor}>
      <EditorHead title="Mood">A little animated emoji next to your name</EditorHead>
      <fieldset className={styles.chips} aria-label="Mood">
        <Chip aria-pressed={mood === null} onClick={() => choose(null)}>
          None
        </Chip>
        {MOODS.map(({ id, label }) => (
          <Chip key={id} aria-pressed={id === mood} onClick={() => choose(id === mood ? null : id)}>
            <MoodEmoji mood={id} size={15} />
            {label}
          </Chip>
        ))}
        <Chip
          aria-label="Choose mood emoji"
          aria-haspopup="dialog"
          aria-expanded={pickerAt !== null}
          aria-pressed={mood !== null && !isNamed}
          onClick={event => setPickerAt(pickerAt ? null : event.currentTarget)}
        >
          <span aria-hidden="true">{(!isNamed && getMoodDisplay(mood)?.emoji) || '☺'}</span>
          Choose emoji
        </Chip>
      </fieldset>
      {pickerAt && (
        <ReactionPicker
          anchor={pickerAt}
          label="Choose mood emoji"
          onPick={emoji => {
            choose(emoji);
            // The picker is shown for as long as `pickerAt` is set, so a choice clears it.
            setPickerAt(null);
          }}
          onClose={() => setPickerAt(null)}
        />
      )}
    </Card>
  );
}

/**
 * The type and the text change independently: switching to another type keeps the text and only
 * swaps the placeholder. `nowText` is passed on untrimmed, so that a space typed between two words
 * isn't lost.
 */
function NowEditor({ value, onChange }: EditorProps) {
  const { nowType, nowText } = value;
  return (
    <Card className={styles.editor}>
      <EditorHead title="Right now">Shown on your card and on your friends' Home</EditorHead>
      <Segmented
        className={styles.kinds}
        label="Status type"
        value={nowType}
        onChange={chosen => onChange({ ...value, nowType: chosen })}
        choices={NOW_TYPES.map(({ id, icon, verb }) => [id, `${icon} ${verb.replace(' to', '')}`] as const)}
      />
      <Field
        value={nowText}
        onChange={event => onChange({ ...value, nowText: event.target.value })}
        maxLength={MAX_LENGTH}
        counted
        placeholder={NOW_PLACEHOLDERS[nowType]}
        aria-label="What you are reading, playing or watching"
      />
    </Card>
  );
}

function SongEditor({ value, onChange }: EditorProps) {
  const [isPlaying, setIsPlaying] = useState(false);
  // Trimmed for checking only. The field keeps the text as typed.
  const link = value.themeSongUrl.trim();
  // Null for a link that can't be embedded. The parts below that need a working link depend on it,
  // including `new URL(link)`, which would throw on half-typed text.
  const player = themeSongEmbedUrl(link);
  return (
    <Card className={styles.editor}>
      <EditorHead title="Theme song">A Spotify or YouTube link visitors can preview</EditorHead>
      <Field
        type="url"
        value={value.themeSongUrl}
        onChange={event => {
          // Otherwise the player would start loading the new link as soon as the typed text became
          // valid again.
          setIsPlaying(false);
          onChange({ ...value, themeSongUrl: event.target.value });
        }}
        placeholder={THEME_SONG_EXAMPLE}
        aria-label="Theme song link"
        error={link && !player && 'Use an https Spotify track/album/playlist or YouTube video link.'}
      />
      <Field
        value={value.themeSongTitle}
        onChange={event => onChange({ ...value, themeSongTitle: event.target.value })}
        maxLength={MAX_LENGTH}
        placeholder="Title shown on your card (optional)"
        aria-label="Theme song title"
      />
      {player && (
        <div className={styles.song}>
          <Tag>{themeSongSource(link)}</Tag>
          <span className="grow">
            <b className="truncate">{value.themeSongTitle.trim() || 'My theme song'}</b>
            <small className="truncate">{new URL(link).hostname}</small>
          </span>
          <Button size="small" aria-pressed={isPlaying} onClick={() => setIsPlaying(!isPlaying)}>
            {isPlaying ? (
              'Stop'
            ) : (
              <>
                <Play className="icon-tiny" /> Preview
              </>
            )}
          </Button>
        </div>
      )}
      {isPlaying && player && <SongPlayer src={player} />}
    </Card>
  );
}
