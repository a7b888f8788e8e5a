import type { ComponentProps } from 'react';
import { create } from 'zustand';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { openDialog } from '#core/navigation/screens.ts';
import type { Person } from '#core/people/person.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './profileHover.module.css';

const HoverCard = lazyComponent(() => import('./card/HoverCard.tsx'), 'soon');

const DELAY_MS = 350;

type Hovered = { readonly person: Person; readonly at: Element };

/**
 * The person whose card is on screen. There is one store for the whole page, so the many avatars and names
 * need no state of their own.
 */
const useHovered = create<{ readonly hovered: Hovered | null }>()(() => ({ hovered: null }));

/** The element that the card is shown for, or will be after the delay. */
let owner: Element | null = null;
let timer: ReturnType<typeof setTimeout> | undefined;

function hide(): void {
  owner = null;
  clearTimeout(timer);
  if (useHovered.getState().hovered) useHovered.setState({ hovered: null });
}

function showAfterDelay(hovered: Hovered): void {
  clearTimeout(timer);
  owner = hovered.at;
  HoverCard.preload();
  timer = setTimeout(() => useHovered.setState({ hovered }), DELAY_MS);
}

/** The card of the person under the mouse. Mounted once. */
export function HoveredProfile() {
  const hovered = useHovered(state => state.hovered);
  return hovered && <HoverCard key={hovered.person.id} {...hovered} />;
}

/** Closes the card when its element leaves the page. */
const hideWithOwner = (element: Element | null) => () => {
  if (element === owner) hide();
};

type ProfileHoverProps = Omit<ComponentProps<'button'>, 'ref'> & {
  person: Person;
};

/**
 * A button for anything that shows a person, such as an avatar or a name. Hovering over it shows a short card, and pressing
 * it opens the full profile card. Don't use it inside another button.
 */
export const ProfileHover = ({ person, className, ...button }: ProfileHoverProps) => (
  <button
    type="button"
    {...button}
    ref={hideWithOwner}
    className={joinClasses(styles.hover, className)}
    onPointerMove={event => {
      // Lets the caller cancel a long press when the finger moves.
      button.onPointerMove?.(event);
      const { pointerType, currentTarget, movementX, movementY } = event;
      // Touches don't count as hovering. Neither do names and avatars that scroll past under a resting mouse.
      const isHovering = pointerType !== 'touch' && (movementX !== 0 || movementY !== 0);
      if (isHovering && owner !== currentTarget) showAfterDelay({ person, at: currentTarget });
    }}
    onPointerLeave={hide}
    // Hides the card, because the press may open a menu.
    onPointerDownCapture={hide}
    onClick={event => {
      // Don't pass the click on to the row around the button, because that opens something else.
      event.stopPropagation();
      hide();
      openDialog('profileCard', { person, anchor: event.currentTarget.getBoundingClientRect() });
    }}
  />
);
