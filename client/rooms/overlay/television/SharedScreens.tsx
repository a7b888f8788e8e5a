/*
 * Shows the panel where the user picks one of the screens shared in the room, puts it on the TV,
 * takes it off or focuses on it. The list and the choice come in through `tv`, so the panel keeps
 * no state of its own: a click calls `show` or `takeOff`, and the result arrives with the next
 * render. Focusing goes to the 3D scene instead, and `isTvFocused` in the room's view tells the
 * button which way to switch.
 */
import { Eye } from 'lucide-react';
import type { People } from '#chat/people.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { useRoomView } from '../roomView.ts';
import styles from './television.module.css';
import type { useTvScreen } from './useTvScreen.ts';

type SharedScreensProps = {
  readonly tv: ReturnType<typeof useTvScreen>;
  readonly userId: string;
  readonly people: People;
};

/** Lists the screens that people share, and lets the user watch one on the room's TV. */
export function SharedScreens({ tv, userId, people }: SharedScreensProps) {
  const { screens, chosen, isShown, show, takeOff } = tv;
  const scene = useRoomView(view => view.scene);
  const isFocused = useRoomView(view => view.isTvFocused);
  // This hook has to run before the early return below, because React needs the same hooks on
  // every render. A sharer without an entry counts as 0 watchers, which hides the counter.
  const watchers = useVoice(state => state.watchers[chosen?.userId ?? '']?.length ?? 0);
  // Only happens when no screen is shared. Taking a screen off doesn't hide the panel, because one
  // of the shared screens remains chosen.
  if (!chosen) return null;
  return (
    <Glass className={styles.shares} role="region" aria-label="Room screen controls">
      <header>
        <h2 className="heading">Choose room screen</h2>
        {watchers > 0 && (
          <span role="img" aria-label={`${watchers} watching`}>
            <Eye className="icon-small" />
            {watchers}
          </span>
        )}
      </header>
      <div role="radiogroup" aria-label="Choose room screen">
        {screens.map(screen => {
          const person = people.get(screen.userId);
          const isOwn = screen.userId === userId;
          return (
            // biome-ignore lint/a11y/useSemanticElements: a row with a picture instead of a native radio button
            <button
              key={screen.id}
              type="button"
              role="radio"
              aria-checked={screen === chosen}
              onClick={() => show(screen)}
            >
              <Avatar {...getAvatarProps(person)} size={24} />
              <span className="truncate">
                Screen · {person?.displayName ?? (isOwn ? 'You' : 'Member')}
                {isOwn && ' (you)'}
              </span>
            </button>
          );
        })}
      </div>
      <div className="row">
        <Button onClick={isShown ? takeOff : () => show(chosen)}>
          {isShown ? 'Stop watching' : 'Watch on TV'}
        </Button>
        {isShown && (
          <Button aria-pressed={isFocused} onClick={() => scene?.setScreenFocus(!isFocused)}>
            {isFocused ? 'Return to room' : 'Focus screen'}
          </Button>
        )}
      </div>
    </Glass>
  );
}
