import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { findMood } from '#core/people/moods.ts';
import { MoodMark } from './MoodMark.tsx';

const OtherMood = lazyComponent(() => import('./OtherMood.tsx'));

type MoodEmojiProps = {
  /** A named mood, which is animated, or any emoji, which isn't. */
  mood: string | null;
  /** In pixels. */
  size?: number;
};

export function MoodEmoji({ mood, size = 18 }: MoodEmojiProps) {
  const named = findMood(mood);
  if (!mood) return null;
  return named ? (
    <MoodMark mood={mood} size={size} emoji={named.emoji} label={named.label} />
  ) : (
    <OtherMood mood={mood} size={size} />
  );
}
