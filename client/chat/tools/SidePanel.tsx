import { X } from 'lucide-react';
import {
  type CSSProperties,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { isWritingMessage, keepsFocusOnPress } from '#core/input/mouseFocus.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import styles from './tools.module.css';

type SidePanelProps = {
  /**
   * Set this if buttons with this id in `aria-controls` open and close the panel. A press on them doesn't count as outside.
   */
  readonly id?: string;
  readonly title: string;
  readonly subtitle: string;
  readonly className?: string;
  /** True to focus the panel itself instead of its first field. */
  readonly startsAtTop?: boolean;
  onClose(): void;
  readonly children: ReactNode;
};

/** Height of a column's header, with the gap below it. */
const HEADER_HEIGHT = 64;

const measureMembersColumn = () =>
  document.querySelector('[data-drawer="members"] > *')?.getBoundingClientRect();

const findMainColumn = () => document.querySelector('.workspace > .main');

/**
 * Returns a position over the members column. Without that column, the panel is below the header of the main column, or at
 * its top if a phone's keyboard hides the header.
 */
function getPosition(): CSSProperties {
  const members = measureMembersColumn();
  const main = findMainColumn();
  const header = main?.querySelector('.column-header')?.checkVisibility() ? HEADER_HEIGHT : 0;
  if (!members?.width) return { top: (main?.getBoundingClientRect().top ?? 0) + header };
  const { left, top, width, height } = members;
  return { left, top, width, height, right: 'auto', bottom: 'auto' };
}

/** A panel over the members column, or at the right edge if that column isn't visible. On phones, it fills the screen. */
export function SidePanel(props: SidePanelProps) {
  const { id, title, subtitle, className, startsAtTop, onClose, children } = props;
  const panel = useRef<HTMLElement>(null);
  const titleId = useId();
  const isPhone = useMediaQuery();
  /** True if the panel only shows something to read, and leaves the message field visible. */
  const isForReading = () =>
    !isPhone && !!measureMembersColumn()?.width && !panel.current?.querySelector('input');
  const isNewest = useLayer(panel, {
    onClose,
    leavesFocus: () => isForReading() && isWritingMessage(),
    ...(startsAtTop && { focusFirst: null }),
  });

  // Measured before the first render, because the content scrolls to its end right then.
  const [position, setPosition] = useState(getPosition);
  useLayoutEffect(() => {
    const main = findMainColumn();
    if (!main) return;
    // The position changes with the window, and when a banner appears or disappears above it.
    const sizes = new ResizeObserver(() => setPosition(getPosition()));
    sizes.observe(main);
    return () => sizes.disconnect();
  }, []);

  const closeOnPressOutside = useEffectEvent(({ target }: PointerEvent) => {
    if (!(target instanceof Element) || panel.current?.contains(target) || !isNewest()) return;
    // Someone who mutes themselves wants to continue reading.
    if (target.closest('[data-talk-button]')) return;
    // The rest of a half-written reply would go to the channel.
    const isReplying = isWritingMessage() && panel.current?.contains(document.activeElement);
    if (isReplying && keepsFocusOnPress(target)) return;
    if (!id || !target.closest(`[aria-controls="${id}"]`)) onClose();
  });
  useEffect(() => {
    document.addEventListener('pointerdown', closeOnPressOutside);
    return () => document.removeEventListener('pointerdown', closeOnPressOutside);
  }, []);

  return (
    <Overlay>
      <section
        ref={panel}
        id={id}
        className={joinClasses(styles.panel, className)}
        style={isPhone ? undefined : position}
        role="dialog"
        aria-labelledby={titleId}
        tabIndex={-1}
      >
        <header className={styles.head}>
          <div className="grow">
            <h2 className="heading" id={titleId}>
              {title}
            </h2>
            <small>{subtitle}</small>
          </div>
          <IconButton label="Close" onClick={onClose}>
            <X />
          </IconButton>
        </header>
        {children}
      </section>
    </Overlay>
  );
}
