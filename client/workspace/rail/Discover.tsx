/*
 * Renders the rail buttons that lead to the user's own room and to the sections in SECTIONS. The
 * highlighted button is derived from the navigation, social and den stores, so it follows changes
 * made elsewhere too. A click closes the drawers first and then changes those stores.
 */
import { Clapperboard, Gamepad2, LampFloor } from 'lucide-react';
import { flushSync } from 'react-dom';
import { useSocial } from '#core/messages/social.ts';
import { canVisitDens, useDenVisit, visitOwnDen } from '#core/navigation/denVisit.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { openSection } from '#home/sections.ts';
import { focusMain } from '#ui/layers/focus/focusNear.ts';
import { Pill } from './Pill.tsx';
import styles from './rail.module.css';

const SECTIONS = [
  ['games', 'Games', Gamepad2],
  ['watch', 'Watch', Clapperboard],
] as const;

/**
 * Taken once when the module loads, which works as long as the store keeps the same function.
 */
const { closeDrawers } = useNavigation.getState();

/** Buttons for the user's own room, games and films. */
export function Discover() {
  const isInDen = useDenVisit(({ open }) => open !== null);
  const isPhone = useMediaQuery();
  const hasConversation = useSocial(({ activeId }) => activeId !== null);
  // A section is current only if it is really on screen: home is shown and no conversation covers
  // it. On a phone, the detail must be open as well, so with mobileDetail false no section is
  // marked there.
  const current = useNavigation(({ homeView, section, mobileDetail }) =>
    homeView && !hasConversation && (mobileDetail || !isPhone) ? section : null,
  );
  return (
    <>
      {canVisitDens() && (
        <Pill
          label="My Room"
          aria-current={isInDen ? 'page' : undefined}
          onClick={() => {
            closeDrawers();
            visitOwnDen();
          }}
        >
          <LampFloor className="icon-large" />
        </Pill>
      )}
      <fieldset aria-label="Discover" className={styles.discover}>
        {SECTIONS.map(([section, label, Icon]) => (
          <Pill
            key={section}
            label={label}
            aria-current={current === section ? 'page' : undefined}
            onClick={() => {
              // React would otherwise render after the handler ends, and focusMain would look for
              // its target in the old page.
              flushSync(() => {
                closeDrawers();
                openSection(section);
                useNavigation.setState({ homeView: true });
              });
              // Move the focus past everything between the rail and the page.
              focusMain();
            }}
          >
            <Icon className="icon-large" />
          </Pill>
        ))}
      </fieldset>
      <hr />
    </>
  );
}
