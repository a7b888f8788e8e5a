/*
 * Drives a video player and two voice notes from simulated clocks, so the controls react without
 * any media. Each clock returns its position together with the callbacks that change it, and that
 * object is spread into the player parts. Volume and mute belong to the film alone and are kept
 * beside its clock.
 */
import { useEffect, useState } from 'react';
import { Glass } from '../glass/Glass.tsx';
import { formatClock } from '../player/formatClock.ts';
import { PlayerBar, PlayOver } from '../player/PlayerBar.tsx';
import { playerKeys } from '../player/playerKeys.ts';
import { VoiceNote } from '../player/VoiceNote.tsx';
import { Section } from './Section.tsx';

const BARS = [21, 12, 19, 18, 21, 9, 6, 8, 13, 19, 17, 11, 11, 6, 7, 11, 17];

/** Simulates a player without a recording: only the position advances. */
function useClock(duration: number) {
  const [playing, setPlaying] = useState(false);
  const [position, onSeek] = useState(0);
  useEffect(() => {
    if (!playing) return;
    // Four ticks a second of a quarter second each keep pace with real time, and the minimum stops
    // the position at the duration: from 11.75 of 12 it goes to 12 and stays there.
    const timer = setInterval(() => onSeek(now => Math.min(duration, now + 1 / 4)), 250);
    return () => clearInterval(timer);
  }, [playing, duration]);
  return { playing, onToggle: () => setPlaying(!playing), position, duration, onSeek };
}

export function Players() {
  // The 94 seconds are repeated in the `buffered` limit below, so both must change together. At
  // position 80, `buffered` is 94 and not 100.
  const film = useClock(94);
  // Both voice notes share this clock. The second overrides `position` and `playing` after the
  // spread, so it stays at 5 seconds.
  const note = useClock(12);
  const [volume, setVolume] = useState(0.8);
  const [muted, setMuted] = useState(false);
  const onMute = () => setMuted(!muted);
  return (
    <Section title="Players" wide>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys only repeat the buttons */}
      <div className="stage kitfilm" onKeyDown={playerKeys({ ...film, onMute })}>
        {!film.playing && <PlayOver label="Play video" onClick={film.onToggle} />}
        {film.position === 0 && <Glass small>{formatClock(film.duration)}</Glass>}
        <PlayerBar
          {...film}
          buffered={Math.min(94, film.position + 20)}
          volume={volume}
          muted={muted}
          onVolume={next => {
            setVolume(next);
            // Dragging to zero mutes, and any other volume unmutes.
            setMuted(next === 0);
          }}
          onMute={onMute}
          onFullScreen={() => document.querySelector('.kitfilm')?.requestFullscreen()}
        />
      </div>
      <div className="kit-row">
        <VoiceNote {...note} label="Voice message" bars={BARS} />
        <VoiceNote {...note} position={5} playing label="Voice message" bars={BARS} />
      </div>
    </Section>
  );
}
