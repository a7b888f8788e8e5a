import type { ComponentProps } from 'react';
import { create } from 'zustand';
import { lazyComponent } from '#core/lazyComponent.ts';
import { openDialog } from '#core/navigation/screens.ts';
import type { Person } from '#core/people/person.ts';
import { classes } from '#ui/classes.ts';
import styles from './profileHover.module.css';

const HoverCard = lazyComponent(() => import('./card/HoverCard.tsx'), 'soon');

const REST_MS = 350;

type Pointed = { readonly person: Person; readonly at: Element };

/** Whose card is on screen. One for the whole page, so that the many faces and names need no state of their own. */
const usePointed = create<{ readonly pointed: Pointed | null }>()(() => ({ pointed: null }));

/** What the mouse is on. */
let owner: Element | null = null;
let timer: ReturnType<typeof setTimeout> | undefined;

function hide(): void {
  owner = null;
  clearTimeout(timer);
  if (usePointed.getState().pointed) usePointed.setState({ pointed: null });
}

function rest(pointed: Pointed): void {
  clearTimeout(timer);
  owner = pointed.at;
  HoverCard.preload();
  timer = setTimeout(() => usePointed.setState({ pointed }), REST_MS);
}

/** The card of the person under the mouse. Mounted once. */
export function PointedProfile() {
  const pointed = usePointed(state => state.pointed);
  return pointed && <HoverCard key={pointed.person.id} {...pointed} />;
}

/** Closes the card when the element it belongs to leaves the page. */
const leaveWithOwner = (element: Element | null) => () => {
  if (element === owner) hide();
};

type ProfileHoverProps = Omit<ComponentProps<'button'>, 'ref'> & {
  person: Person;
};

/**
 * Whatever shows a person, such as a face or a name: resting the mouse on it shows who they are, a press opens their
 * profile card. It is a button, so it stands beside other buttons, not in them.
 */
export const ProfileHover = ({ person, className, ...button }: ProfileHoverProps) => (
  <button
    type="button"
    {...button}
    ref={leaveWithOwner}
    className={classes(styles.hover, className)}
    onPointerMove={event => {
      // A finger that moves on opens no menu.
      button.onPointerMove?.(event);
      const { pointerType, currentTarget, movementX, movementY } = event;
      // A finger does not rest on things, and people who scroll by under a mouse that rests were not pointed at.
      const isPointed = pointerType !== 'touch' && (movementX !== 0 || movementY !== 0);
      if (isPointed && owner !== currentTarget) rest({ person, at: currentTarget });
    }}
    onPointerLeave={hide}
    // A menu may open here.
    onPointerDownCapture={hide}
    onClick={event => {
      // The row around it leads elsewhere.
      event.stopPropagation();
      hide();
      openDialog('profileCard', { person, anchor: event.currentTarget.getBoundingClientRect() });
    }}
  />
);
