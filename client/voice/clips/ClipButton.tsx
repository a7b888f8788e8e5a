import { Clapperboard } from 'lucide-react';
import { getFailureText } from '#core/requests/failure.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { Glass, GlassButton } from '#ui/glass/Glass.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import type { WatchedScreen } from '../stage/watching.ts';
import { getScreenId, type TalkKind } from '../talk/talkState.ts';
import { getClipFileName } from './clipFileName.ts';
import styles from './clips.module.css';
import { createClip, startRecording, useRecordings } from './recordings.ts';
import { getClipType } from './rollingRecorder.ts';

type Props = {
  readonly talkKind: TalkKind;
  readonly screen: WatchedScreen;
  /** Name of the person who shares the screen. */
  readonly name: string;
  readonly className?: string;
};

const NOTICE_MS = 5_000;

function saveFile(file: Blob, name: string) {
  const url = URL.createObjectURL(file);
  Object.assign(document.createElement('a'), { href: url, download: name }).click();
  // The browser only reads the file some time after the click.
  setTimeout(() => URL.revokeObjectURL(url), 10_000);
}

/** Saves the last half minute of a shared screen. Nothing is recorded until the user turns clips on. */
export function ClipButton({ talkKind, screen, name, className }: Props) {
  const isOn = useRecordings(recordings => getScreenId(screen.userId, screen.stream.id) in recordings);
  const [notice, showNotice] = useTemporary<string>(NOTICE_MS);
  if (!getClipType()) return null;

  const turnOn = () => {
    try {
      startRecording(talkKind, screen);
      showNotice('Clips on: keeping from now');
    } catch (error) {
      showNotice(getFailureText(error, 'Could not start clips.'));
    }
  };
  const save = async () => {
    try {
      const clip = await createClip(screen);
      saveFile(clip.file, getClipFileName(name, new Date()));
      showNotice(`Saved the last ${Math.round(clip.seconds)} s`);
    } catch (error) {
      showNotice(getFailureText(error, 'Could not save the clip.'));
    }
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only stops presses from reaching the tile behind it
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys go to the button
    <span className={joinClasses(styles.control, className)} onClick={event => event.stopPropagation()}>
      {notice && (
        <Glass small role="status">
          {notice}
        </Glass>
      )}
      <GlassButton
        aria-label={
          isOn
            ? `Save the last 30 seconds of the screen ${name} shares`
            : `Turn on clips for the screen ${name} shares`
        }
        data-tip={
          isOn ? 'Save the last 30 seconds' : 'Turn on clips (keeps the last 30 seconds on this device)'
        }
        onClick={isOn ? save : turnOn}
      >
        <Clapperboard className="icon-small" />
        <span className={styles.word}>{isOn ? 'Clip' : 'Clips'}</span>
      </GlassButton>
    </span>
  );
}
