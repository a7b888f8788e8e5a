import { ignoreFailure } from '#core/async.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { useSettings } from '#core/settings/settings.ts';
import { playClip } from '#core/sounds/play.ts';

/** Plays one sound of a soundboard to its end, beside whatever else plays. */
export function playSoundboardUrl(url: string): void {
  const speaker = new Audio();
  const volume = Math.min(1, Math.max(0, useSettings.getState().soundboardVolume));
  speaker.addEventListener('ended', () => speaker.removeAttribute('src'), { once: true });
  ignoreFailure(
    playClip(speaker, mediaUrl(url), volume),
    'a browser may refuse sound until its page has been touched',
  );
}
