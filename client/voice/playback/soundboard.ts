import { ignoreFailure } from '#core/async.ts';
import { getForeignHost, getMediaUrl } from '#core/platform/origins.ts';
import { useSettings } from '#core/settings/settings.ts';
import { playClip } from '#core/sounds/play.ts';
import { soundFile } from '#core/sounds/soundFile.ts';
import { TOLERATED_SECONDS } from '#core/sounds/soundLength.ts';

/** Plays soundboard sounds in a talk. Each person can play one at a time, and none plays longer than allowed. */
export function createSoundboard(isSilent: (userId: string) => boolean) {
  /** User id → a function that stops their sound. */
  const playing = new Map<string, () => void>();

  return {
    playSoundboardUrl(userId: string, url: string) {
      playing.get(userId)?.();
      if (isSilent(userId) || getForeignHost(url)) return;
      const speaker = new Audio();
      let timer: ReturnType<typeof setTimeout> | undefined;
      const isWanted = () => playing.get(userId) === stop;
      function stop() {
        clearTimeout(timer);
        playing.delete(userId);
        speaker.pause();
        speaker.removeAttribute('src');
      }
      playing.set(userId, stop);
      const volume = Math.min(1, Math.max(0, useSettings.getState().soundboardVolume));
      const start = playClip(speaker, soundFile(getMediaUrl(url)), volume, isWanted).then(() => {
        if (isWanted()) timer = setTimeout(stop, TOLERATED_SECONDS * 1_000);
      });
      void ignoreFailure(start, 'a browser may refuse sound until its page has been touched');
    },
    /** Stops the sounds of people for whom `isSilent` has become true. */
    apply() {
      for (const [userId, stop] of [...playing]) if (isSilent(userId)) stop();
    },
    close() {
      for (const stop of [...playing.values()]) stop();
    },
  };
}
