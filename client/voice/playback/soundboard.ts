import { ignoreFailure } from '#core/async.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { useSettings } from '#core/settings/settings.ts';
import { playClip } from '#core/sounds/play.ts';
import { soundFile } from '#core/sounds/soundFile.ts';

/** Plays soundboard sounds in a talk, each to its end or until `isSilent` becomes true for the person who played it. */
export function createSoundboard(isSilent: (userId: string) => boolean) {
  /** Function that stops a sound → id of the user who played it. */
  const playing = new Map<() => void, string>();

  return {
    playSoundboardUrl(userId: string, url: string) {
      if (isSilent(userId)) return;
      const speaker = new Audio();
      function stop() {
        playing.delete(stop);
        speaker.pause();
        speaker.removeAttribute('src');
      }
      playing.set(stop, userId);
      speaker.onended = stop;
      const volume = Math.min(1, Math.max(0, useSettings.getState().soundboardVolume));
      const start = playClip(speaker, soundFile(getMediaUrl(url)), volume, () => playing.has(stop));
      void ignoreFailure(start, 'a browser may refuse sound until its page has been touched');
    },
    /** Stops the sounds of people for whom `isSilent` has become true. */
    apply() {
      for (const [stop, userId] of [...playing]) if (isSilent(userId)) stop();
    },
    close() {
      for (const stop of [...playing.keys()]) stop();
    },
  };
}
