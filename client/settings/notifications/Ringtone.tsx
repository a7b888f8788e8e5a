/*
 * Lets the user replace the call ringtone with a short audio file, preview it and go back to the
 * default. The hook checks and stores a picked file, and the component shows the result. The
 * ringtone itself lives in the shared `useRingtone` store, while the progress and error of a pick
 * belong to the hook, whose result the component receives as a prop.
 */
import { useAction } from '#core/actions/useAction.ts';
import { playSoundUrl } from '#core/sounds/play.ts';
import { useRingtone } from '#core/sounds/ringtone.ts';
import { getSoundFileError } from '#core/sounds/soundLength.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { getRingtoneName, getRingtoneSizeError, readFileAsDataUrl } from './ringtoneFile.ts';

/** Saves a file as the ringtone. Refuses files that are too large, too long or not audio. */
export function useRingtonePick() {
  const { busy, error, setOutcome, run } = useAction();
  return {
    busy,
    error,
    pick: (file: File) =>
      run({ errorText: 'Could not read that file.' }, async () => {
        // The size check comes first because it needs only a number. The file is examined for
        // length and type only if the size is accepted.
        const refused = getRingtoneSizeError(file.size) ?? (await getSoundFileError(file));
        // Throwing here leaves the action before the store is touched, so a refused file keeps the
        // previous ringtone.
        if (refused) throw new Error(refused);
        const dataUrl = await readFileAsDataUrl(file);
        useRingtone.getState().set(dataUrl, getRingtoneName(file.name));
        // Plays the new ringtone as confirmation. The action doesn't wait for it, so the button
        // isn't busy during playback.
        void playSoundUrl(dataUrl);
      }),
    reset() {
      useRingtone.getState().reset();
      // Removes the error of an earlier pick, which would otherwise stay under the default
      // ringtone.
      setOutcome(null);
    },
  };
}

export function Ringtone({ picking }: { picking: ReturnType<typeof useRingtonePick> }) {
  // An empty `dataUrl` means that no custom ringtone is set, so there is nothing to preview or
  // reset.
  const { dataUrl, name } = useRingtone();
  return (
    <section>
      <h3 className="heading">Call ringtone</h3>
      <div className="row">
        <FileButton accept="audio/*" busy={picking.busy && 'Loading…'} onPick={picking.pick}>
          {dataUrl ? `🎵 ${name}` : 'Upload a ringtone'}
        </FileButton>
        {dataUrl && (
          <>
            <Button kind="quiet" data-tip="Preview" onClick={() => playSoundUrl(dataUrl)}>
              Preview
            </Button>
            <Button kind="quiet" data-tip="Reset to default" onClick={picking.reset}>
              Reset
            </Button>
          </>
        )}
      </div>
      {picking.error ? (
        <OutcomeLine isError text={picking.error} />
      ) : (
        <p className="hint">Plays when you join a voice call. Max 5s, 1 MB. Reset to use the default tone.</p>
      )}
    </section>
  );
}
