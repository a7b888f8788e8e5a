import { X } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useId, useLayoutEffect, useRef, useState } from 'react';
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
  onClose(): void;
  readonly children: ReactNode;
};

/** Where the members column stands, if it does. */
function membersPlace(): DOMRect | null {
  const place = document.querySelector('[data-drawer="members"] > *')?.getBoundingClientRect();
  return place?.width ? place : null;
}

/** A panel over the members column. Where there is none, it has a place of its own; on phones it is the whole screen. */
export function SidePanel({ id, title, subtitle, className, onClose, children }: SidePanelProps) {
  const panel = useRef<HTMLElement>(null);
  const titleId = useId();
  const isPhone = useMediaQuery();
  const isNewest = useLayer(panel, { onClose });

  const [place, setPlace] = useState<DOMRect | null>(null);
  useLayoutEffect(() => {
    const measure = () => setPlace(membersPlace());
    measure();
    window.addEventListener('resize', measure);
    return () => window.removeEventListener('resize', measure);
  }, []);

  const closeOnPressOutside = useEffectEvent(({ target }: PointerEvent) => {
    if (!(target instanceof Element) || panel.current?.contains(target) || !isNewest()) return;
    if (!id || !target.closest(`[aria-controls="${id}"]`)) onClose();
  });
  useEffect(() => {
    document.addEventListener('pointerdown', closeOnPressOutside);
    return () => document.removeEventListener('pointerdown', closeOnPressOutside);
  }, []);

  const { left, top, width, height } = (!isPhone && place) || {};
  return (
    <Overlay>
      <section
        ref={panel}
        id={id}
        className={classes(styles.panel, className)}
        style={place && !isPhone ? { left, top, width, height, right: 'auto', bottom: 'auto' } : undefined}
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
