import { getMoodDisplay } from '#core/people/moodDisplay.ts';
import { MoodMark } from './MoodMark.tsx';

/** A mood that isn't one of the named ones. Loaded separately, because it needs the list of all emoji. */
export default function OtherMood({ mood, size }: { mood: string; size: number }) {
  const shown = getMoodDisplay(mood);
  return shown && <MoodMark mood={mood} size={size} {...shown} />;
}
