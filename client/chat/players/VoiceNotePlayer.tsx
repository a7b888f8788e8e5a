/*
 * Plays one recording through an audio element without visible controls, whose events feed the
 * playback state shown by the bars and the button.
 */
import { useRef } from 'react';
import { VoiceNote } from '#ui/player/VoiceNote.tsx';
import { usePlayback } from './playback.ts';
import { waveformBars } from './waveform.ts';

type VoiceNotePlayerProps = {
  readonly src: string;
  readonly label?: string;
};

export default function VoiceNotePlayer({ src, label = 'Voice message' }: VoiceNotePlayerProps) {
  const audio = useRef<HTMLAudioElement>(null);
  const { setDuration, events, ...playback } = usePlayback(audio);
  return (
    <>
      <audio
        ref={audio}
        src={src}
        preload="metadata"
        {...events}
        onEnded={({ currentTarget }) => {
          // Some recordings only report their duration at the end.
          const { duration, currentTime } = currentTarget;
          // A duration that isn't finite is stored as 0 until here. The time reached at the end,
          // say 7.4 seconds, then becomes the length.
          setDuration(Number.isFinite(duration) ? duration : currentTime);
          events.onPause();
          playback.onSeek(0);
        }}
      />
      <VoiceNote {...playback} label={label} bars={waveformBars(src)} />
    </>
  );
}
