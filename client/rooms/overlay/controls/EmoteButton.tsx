/*
 * Renders the toolbar button that opens a menu of the user's emotes above the bar. The entries
 * come from getEmoteSlots, which useRoomKeys also uses, so the digit shown beside an emote is the
 * key that plays it.
 */
import { Hand } from 'lucide-react';
import { Menu } from '#ui/layers/Menu.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import { useRoomView } from '../roomView.ts';
import { getEmoteSlots } from './emoteSlots.ts';
import styles from './emotes.module.css';
import { ABOVE_BAR } from './panelPositions.ts';

export function EmoteButton() {
  const session = useRoomView(view => view.session);
  const scene = useRoomView(view => view.scene);
  return (
    <OpenerButton
      label="Avatar emotes"
      opens="menu"
      panel={(at, close) => (
        <Menu
          at={at}
          label="Avatar emotes"
          placement={ABOVE_BAR}
          className={`glass ${styles.emotes}`}
          onClose={close}
        >
          {getEmoteSlots().map(({ id, emoji, label, key }) => (
            <button
              key={id}
              type="button"
              role="menuitem"
              tabIndex={-1}
              onClick={() => {
                // Not awaited, so the focus returns to the scene without waiting for the emote.
                // Without a session, the click only moves the focus.
                void session?.emote(id);
                scene?.focus();
              }}
            >
              <kbd>{key}</kbd>
              <span>{emoji}</span>
              {label}
            </button>
          ))}
        </Menu>
      )}
    >
      <Hand />
    </OpenerButton>
  );
}
