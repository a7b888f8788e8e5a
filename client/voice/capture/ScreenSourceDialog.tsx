/*
 * Shows the screens and windows that can be shared, and reports the one that the user clicks. The
 * list comes from the `useScreenSources` store, and a click hands the source's id to
 * `pickScreenSource`. Closing goes through `onClose` instead, which `ScreenSourcePicker` turns
 * into a pick of null.
 */
import { X } from 'lucide-react';
import type { ScreenSource } from '#contract/desktop.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import styles from './screenSources.module.css';
import { pickScreenSource, useScreenSources } from './screenSources.ts';

/**
 * Sections appear in this order. A source whose kind isn't listed here would not be shown.
 */
const SECTIONS: readonly { readonly kind: ScreenSource['kind']; readonly title: string }[] = [
  { kind: 'screen', title: 'Screens' },
  { kind: 'window', title: 'Windows' },
];

export default function ScreenSourceDialog({ onClose }: { onClose(): void }) {
  // The fallback stays outside the selector, because a selector that returns a new array each time
  // would look like a constant change of state to the store.
  const sources = useScreenSources(state => state.sources) ?? [];
  return (
    <Dialog
      wide
      title="Share your screen"
      onClose={onClose}
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
    >
      {SECTIONS.map(({ kind, title }) => {
        const ofKind = sources.filter(source => source.kind === kind);
        // Leaves out the heading too, for example when no window is open.
        if (ofKind.length === 0) return null;
        return (
          <section key={kind} className={styles.section} aria-label={title}>
            <h3>{title}</h3>
            <div>
              {ofKind.map(({ id, name, thumbnail, isClosed }) => (
                <CardButton
                  key={id}
                  className={styles.source}
                  disabled={isClosed}
                  onClick={() => pickScreenSource(id)}
                >
                  {thumbnail ? (
                    <img src={thumbnail} alt="" />
                  ) : (
                    <i className={isClosed ? undefined : 'skeleton-bar'} />
                  )}
                  <span className="truncate">{name}</span>
                </CardButton>
              ))}
            </div>
          </section>
        );
      })}
    </Dialog>
  );
}
