/*
 * Draws the row of tiles that switches between the Home sections and marks the current one. The
 * position of the mark goes to the stylesheet as CSS variables, worked out from the order of the
 * tiles. Clicks go through `openSection`, which also closes any open conversation, and that in
 * turn lets the mark show again.
 */
import { Blocks, Clapperboard, Gamepad2, type LucideIcon, Sun, Users } from 'lucide-react';
import { useSocial } from '#core/messages/social.ts';
import { useIncomingRequests } from '#core/messages/waitingCounts.ts';
import { type HomeSection, useNavigation } from '#core/navigation/navigation.ts';
import { formatCount } from '#core/text/format.ts';
import { Count } from '#ui/marks/Count.tsx';
import { showRequests } from '../friends/friendsPage.ts';
import { openSection } from '../sections.ts';
import styles from './sectionDock.module.css';

/**
 * The order here is the order on screen and also sets the position of the mark. `name` is a longer
 * label for screen readers and the tooltip, and defaults to `text`.
 */
const TILES: readonly { section: HomeSection; icon: LucideIcon; text: string; name?: string }[] = [
  { section: 'hub', icon: Sun, text: 'For you' },
  { section: 'friends', icon: Users, text: 'Friends' },
  { section: 'bots', icon: Blocks, text: 'Apps', name: 'Apps & bots' },
  { section: 'games', icon: Gamepad2, text: 'Games' },
  { section: 'watch', icon: Clapperboard, text: 'Watch' },
];

export function SectionDock() {
  const requests = useIncomingRequests();
  const isConversationOpen = useSocial(state => state.activeId !== null);
  const current = useNavigation(state => state.section);
  // With the section "bots" this is 2. An open conversation gives -1, which matches no tile, so
  // none is marked as the current page.
  const at = isConversationOpen ? -1 : TILES.findIndex(({ section }) => section === current);

  const open = (section: HomeSection) => {
    // Waiting requests make the Friends tile lead to them. With none, the click just opens the
    // section.
    if (section === 'friends' && requests > 0) showRequests();
    openSection(section);
  };
  return (
    <nav
      className={styles.dock}
      style={{ '--tiles': TILES.length, '--at': at }}
      data-at={at < 0 ? 'none' : undefined}
      aria-label="Home sections"
    >
      {TILES.map(({ section, icon: Icon, text, name = text }, index) => {
        // Only the Friends tile can have a count. The others get 0 and keep their plain label.
        const waiting = section === 'friends' ? requests : 0;
        const label = waiting ? `${name}, ${formatCount(waiting, 'incoming request')}` : name;
        return (
          <button
            key={section}
            type="button"
            aria-label={label}
            title={label}
            aria-current={index === at ? 'page' : undefined}
            onClick={() => open(section)}
          >
            <Icon className="icon-large" />
            {text}
            <Count n={waiting} />
          </button>
        );
      })}
    </nav>
  );
}
