import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { useNavigation } from '#core/navigation/navigation.ts';
import type { DrawerName } from '#core/navigation/swipe.ts';
import { MEMBERS_OVER_CHAT, NARROW_SCREEN, useMediaQuery } from '#core/widths.ts';
import { classes } from '#ui/classes.ts';
import { useLayer } from '#ui/layers/useLayer.ts';
import styles from './drawer.module.css';

const close = () => useNavigation.getState().closeDrawers();

type DrawerProps = {
  name: DrawerName;
  children: ReactNode;
};

/** Columns that narrow screens pull in from the side. On wide ones they simply stand there. */
export function Drawer({ name, children }: DrawerProps) {
  const panel = useRef<HTMLDivElement>(null);
  const isAside = useMediaQuery(name === 'members' ? MEMBERS_OVER_CHAT : NARROW_SCREEN);
  const isCalled = useNavigation(state => state.drawer === name);
  const isOpen = isCalled && isAside;
  // Who turns a phone on its side has the columns there, and may be writing by the time they turn it back.
  useEffect(() => {
    if (isCalled && !isAside) close();
  }, [isCalled, isAside]);
  return (
    <>
      <div
        ref={panel}
        data-drawer={name}
        className={classes(styles.drawer, styles[name], isOpen && styles.open)}
        inert={isAside && !isOpen}
        tabIndex={isOpen ? -1 : undefined}
      >
        {children}
      </div>
      {isOpen && <Cover panel={panel} />}
    </>
  );
}

/** While a drawer is open, the rest of the screen lies under this and the keys belong to the drawer. */
function Cover({ panel }: { panel: RefObject<HTMLDivElement | null> }) {
  // No field: that would bring up a phone's keyboard. No button either: the next key may be meant for the message one has left.
  useLayer(panel, { onClose: close, focusFirst: null });
  return <div className={`scrim ${styles.cover}`} onClick={close} aria-hidden="true" />;
}
