import { lazyComponent } from '#core/lazyComponent.ts';
import { namedMood } from '#core/people/moods.ts';
import { MoodMark } from './MoodMark.tsx';

const OtherMood = lazyComponent(() => import('./OtherMood.tsx'));

type MoodEmojiProps = {
  /** A named mood, which moves, or any emoji, which does not. */
  mood: string | null;
  /** In pixels. */
  size?: number;
};

/** How somebody feels, beside their name. */
export function MoodEmoji({ mood, size = 18 }: MoodEmojiProps) {
  const named = namedMood(mood);
  if (!mood) return null;
  return named ? (
    <MoodMark mood={mood} size={size} emoji={named.emoji} label={named.label} />
  ) : (
    <OtherMood mood={mood} size={size} />
  );
}
