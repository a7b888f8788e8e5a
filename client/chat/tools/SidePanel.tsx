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
import { isInMessage, leavesFocus } from '#core/mouseFocus.ts';
import { useMediaQuery } from '#core/widths.ts';
import { classes } from '#ui/classes.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import styles from './tools.module.css';

type SidePanelProps = {
  /** What the buttons that switch it name in their `aria-controls`: they close it by themselves. */
  readonly id?: string;
  readonly title: string;
  readonly subtitle: string;
  readonly className?: string;
  /** What one came for is not its first field: the panel itself has the focus at first. */
  readonly startsAtTop?: boolean;
  onClose(): void;
  readonly children: ReactNode;
};

/** A column's header, and the gap below it. */
const HEADER_HEIGHT = 64;

const membersColumn = () => document.querySelector('[data-drawer="members"] > *')?.getBoundingClientRect();

const mainColumn = () => document.querySelector('.workspace > .main');

/** Over the members column, if there is one, or else below the header of the main one, which goes above a phone's keyboard. */
function placeBeside(): CSSProperties {
  const members = membersColumn();
  const main = mainColumn();
  const header = main?.querySelector('.column-header')?.checkVisibility() ? HEADER_HEIGHT : 0;
  if (!members?.width) return { top: (main?.getBoundingClientRect().top ?? 0) + header };
  const { left, top, width, height } = members;
  return { left, top, width, height, right: 'auto', bottom: 'auto' };
}

/** A panel over the members column. Where there is none, it has a place of its own; on phones it is the whole screen. */
export function SidePanel(props: SidePanelProps) {
  const { id, title, subtitle, className, startsAtTop, onClose, children } = props;
  const panel = useRef<HTMLElement>(null);
  const titleId = useId();
  const isPhone = useMediaQuery();
  /** What one reads beside a half written message, which it does not cover. */
  const isForReading = () => !isPhone && !!membersColumn()?.width && !panel.current?.querySelector('input');
  const isNewest = useLayer(panel, {
    onClose,
    leavesFocus: () => isForReading() && isInMessage(),
    ...(startsAtTop && { focusFirst: null }),
  });

  // From the first moment: what stands in it scrolls to its end then.
  const [place, setPlace] = useState(placeBeside);
  useLayoutEffect(() => {
    const main = mainColumn();
    if (!main) return;
    // It changes with the window, and when a banner comes above it or goes.
    const sizes = new ResizeObserver(() => setPlace(placeBeside()));
    sizes.observe(main);
    return () => sizes.disconnect();
  }, []);

  const closeOnPressOutside = useEffectEvent(({ target }: PointerEvent) => {
    if (!(target instanceof Element) || panel.current?.contains(target) || !isNewest()) return;
    // Who answers in a thread, and mutes themselves meanwhile, goes on there. A finger takes the focus, but means no more.
    if (leavesFocus(target) || target.closest('[data-toggle="talk"]')) return;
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
        className={classes(styles.panel, className)}
        style={isPhone ? undefined : place}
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
