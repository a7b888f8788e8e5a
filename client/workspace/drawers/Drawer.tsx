import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { useNavigation } from '#core/navigation/navigation.ts';
import type { DrawerName } from '#core/navigation/swipe.ts';
import { MEMBERS_OVER_CHAT, NARROW_SCREEN, useMediaQuery } from '#core/page/widths.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { useLayer } from '#ui/layers/useLayer.ts';
import styles from './drawer.module.css';

const close = () => useNavigation.getState().closeDrawers();

type DrawerProps = {
  name: DrawerName;
  children: ReactNode;
};

/** Columns that slide in from the side on narrow screens. On wide screens, they are always visible. */
export function Drawer({ name, children }: DrawerProps) {
  const panel = useRef<HTMLDivElement>(null);
  const isSliding = useMediaQuery(name === 'members' ? MEMBERS_OVER_CHAT : NARROW_SCREEN);
  const isRequested = useNavigation(state => state.drawer === name);
  const isOpen = isRequested && isSliding;
  // Close the drawer when a phone is turned on its side, where the columns are visible anyway. Otherwise it would open
  // again when the phone is turned back, and interrupt someone who is typing.
  useEffect(() => {
    if (isRequested && !isSliding) close();
  }, [isRequested, isSliding]);
  return (
    <>
      <div
        ref={panel}
        data-drawer={name}
        className={joinClasses(styles.drawer, styles[name], isOpen && styles.open)}
        inert={isSliding && !isOpen}
        tabIndex={isOpen ? -1 : undefined}
      >
        {children}
      </div>
      {isOpen && <Cover panel={panel} />}
    </>
  );
}

/** Covers the rest of the screen while a drawer is open. The drawer gets the keyboard input. */
function Cover({ panel }: { panel: RefObject<HTMLDivElement | null> }) {
  // Focus neither a field, which would open a phone's keyboard, nor a button, because the next key may be meant
  // for the message being typed.
  useLayer(panel, { onClose: close, focusFirst: null });
  return <div className={`scrim ${styles.cover}`} onClick={close} aria-hidden="true" />;
}
