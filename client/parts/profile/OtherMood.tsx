import { moodShown } from '#core/people/moodShown.ts';
import { MoodMark } from './MoodMark.tsx';

/** A mood that is no named one: needs the whole catalogue of emojis. */
export default function OtherMood({ mood, size }: { mood: string; size: number }) {
  const shown = moodShown(mood);
  return shown && <MoodMark mood={mood} size={size} {...shown} />;
}
