/*
 * Form that adds one sound to a server's soundboard. A chosen file is checked first, and only the
 * newest check may set the clip and suggest a name. Submitting uploads the clip and then creates
 * the sound with the URL that the upload returned. Problems from the check and from saving both
 * end up in `saving`, which the parent owns, and are shown at the file picker.
 */
import { useEffect, useRef, useState } from 'react';
import type { useAction } from '#core/actions/useAction.ts';
import { createLatestCheck } from '#core/async.ts';
import { api } from '#core/requests/api.ts';
import { getSoundFileError } from '#core/sounds/soundLength.ts';
import { EMOJIS } from '#core/text/emojis.ts';
import { EmojiGrid } from '#parts/EmojiSearch.tsx';
import { cutText } from '#rules/text/cutText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { FilePicker } from '#ui/controls/files/FilePicker.tsx';
import styles from './soundboard.module.css';

const OFFERED_EMOJIS = EMOJIS.slice(0, 64);

const MAX_NAME_LENGTH = 64;

type Props = {
  readonly serverId: string;
  readonly saving: ReturnType<typeof useAction>;
  onDone(): void;
};

export function AddSound({ serverId, saving, onDone }: Props) {
  const [emoji, setEmoji] = useState('🔊');
  const [name, setName] = useState('');
  const [clip, setClip] = useState<File>();
  const { busy, error, setOutcome, run } = saving;
  const showError = (text: string) => setOutcome({ text, isError: true });
  const [isPicking, setIsPicking] = useState(false);
  const emojiButton = useRef<HTMLButtonElement>(null);

  // Used to ignore the check of a clip if the user has chosen another one or closed the form in the meantime.
  const [startCheck] = useState(createLatestCheck);
  // The cleanup starts one more check that nobody waits for, which makes a pending one outdated
  // once the form is gone.
  useEffect(() => () => void startCheck(), [startCheck]);

  const pick = async (file: File) => {
    // Has to be taken before the `await`, so that a file chosen later outdates this one while it
    // is still being checked.
    const isLatest = startCheck();
    setOutcome(null);
    const problem = await getSoundFileError(file);
    if (!isLatest()) return;
    if (problem) return showError(problem);
    // Drops only the last extension, so “drum.roll.mp3” suggests “drum.roll”. It is cut here
    // because `maxLength` only limits typing, not values set by code.
    const suggested = cutText(file.name.replace(/\.[^.]*$/, ''), MAX_NAME_LENGTH);
    setClip(file);
    // Reads the name at this moment, not at the time of choosing, so a name typed during the check
    // is kept.
    setName(now => now || suggested);
  };
  const save = async () => {
    if (!clip) return showError('Choose an audio clip first.');
    if (!name.trim()) return showError('Give it a name.');
    const add = async () => api.createSound(serverId, name.trim(), emoji, (await api.upload(clip)).url);
    if (await run({ errorText: 'Could not save the sound.' }, add)) onDone();
  };
  return (
    <form
      className={styles.form}
      onSubmit={event => {
        event.preventDefault();
        void save();
      }}
    >
      <div className={styles.search}>
        <button
          ref={emojiButton}
          type="button"
          className={styles.emoji}
          aria-label={`Pick an emoji (selected: ${emoji})`}
          data-tip="Pick an emoji"
          aria-expanded={isPicking}
          onClick={() => setIsPicking(!isPicking)}
        >
          {emoji}
        </button>
        <Field
          className="grow"
          aria-label="Sound name"
          placeholder="Sound name"
          maxLength={MAX_NAME_LENGTH}
          value={name}
          onChange={event => setName(event.currentTarget.value)}
        />
      </div>
      {isPicking && (
        <div className={styles.emojis}>
          <EmojiGrid
            emojis={OFFERED_EMOJIS}
            onPick={picked => {
              setEmoji(picked);
              setIsPicking(false);
              // The grid disappears with the pressed emoji in it, so the focus would otherwise be
              // lost.
              emojiButton.current?.focus();
            }}
          />
        </div>
      )}
      <FilePicker
        label="Audio clip"
        button="Choose audio clip (max 5s)"
        accept="audio/*"
        name={clip && `🎵 ${clip.name}`}
        error={error}
        onPick={file => void pick(file)}
      />
      <Button kind="primary" type="submit" busy={busy && 'Saving…'}>
        Save sound
      </Button>
    </form>
  );
}
