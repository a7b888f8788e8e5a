import { type ComponentProps, type PointerEvent, useEffect, useRef, useState } from 'react';
import { lazyComponent } from '#core/lazyComponent.ts';
import { openDialog } from '#core/navigation/screens.ts';
import type { Person } from '#core/people/person.ts';
import { classes } from '#ui/classes.ts';
import styles from './profileHover.module.css';

const HoverCard = lazyComponent(() => import('./card/HoverCard.tsx'));

const REST_MS = 350;

interface ProfileHoverProps extends ComponentProps<'button'> {
  person: Person;
}

/**
 * Whatever shows a person, such as a face or a name: resting the mouse on it shows who they are, a press opens their
 * profile card. It is a button, so it stands beside other buttons, not in them.
 */
export function ProfileHover({ person, className, children, ...rest }: ProfileHoverProps) {
  const [shownAt, setShownAt] = useState<Element | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hide = () => {
    clearTimeout(timer.current);
    setShownAt(null);
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  const beginRest = ({ pointerType, currentTarget }: PointerEvent) => {
    clearTimeout(timer.current);
    // A finger does not hover.
    if (pointerType === 'touch') return;
    HoverCard.preload();
    timer.current = setTimeout(() => setShownAt(currentTarget), REST_MS);
  };
  return (
    <>
      <button
        type="button"
        {...rest}
        className={classes(styles.hover, className)}
        onPointerEnter={beginRest}
        onPointerLeave={hide}
        onClick={event => {
          // The row around it leads elsewhere.
          event.stopPropagation();
          hide();
          openDialog('profileCard', { person, anchor: event.currentTarget.getBoundingClientRect() });
        }}
      >
        {children}
      </button>
      {shownAt && <HoverCard person={person} at={shownAt} />}
    </>
  );
}
