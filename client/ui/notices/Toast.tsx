import { Children, isValidElement, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useFadingExit } from '../layers/fadeOutCopy.ts';

type ToastProps = {
  /** An avatar or another picture that shows who or what the toast is about. */
  picture: ReactNode;
  /** A word or two above the title. */
  overline?: ReactNode;
  title: ReactNode;
  text?: ReactNode;
  /** The button that closes the toast. */
  end?: ReactNode;
  actions?: ReactNode;
  /** Milliseconds until the parent component removes the toast. A shrinking line shows the remaining time. */
  durationMs?: number;
};

/** A notice about something the user may have missed. The parent component removes it after a while. */
export function Toast({ picture, overline, title, text, end, actions, durationMs }: ToastProps) {
  const box = useRef<HTMLDivElement>(null);
  useFadingExit(box);
  return (
    <div ref={box} className="float toast" role="status">
      {picture}
      <div className="grow">
        {overline && <span className="overline">{overline}</span>}
        <p className="heading">{title}</p>
        {text && <p className="dim">{text}</p>}
        {actions && <div className="actions">{actions}</div>}
      </div>
      {end}
      {durationMs && <i className="left" style={{ animationDuration: `${durationMs}ms` }} />}
    </div>
  );
}

/** Maximum number of toasts that fit into a short window. */
const MAX_PLACES = 4;

/**
 * Shows toasts in the lower right corner of the window, or below the header on phones. Toasts appear and disappear by
 * themselves, so they don't move: a new one is added after the others, and a closed one leaves a gap until all after it are
 * closed. They only move together if a new one would not fit into the window.
 */
export function ToastStack({ label, children }: { label: string; children: ReactNode }) {
  const toasts = Children.toArray(children).filter(isValidElement);
  const keys = toasts.map(({ key }) => key);
  const [places, setPlaces] = useState<typeof keys>([]);
  const held = places.slice(0, places.findLastIndex(key => keys.includes(key)) + 1);
  const all = [...held, ...keys.filter(key => !held.includes(key))];
  const next = all.length > MAX_PLACES ? all.filter(key => keys.includes(key)) : all;
  if (next.join() !== places.join()) setPlaces(next);
  return (
    <section className="toasts" aria-label={label} data-notice>
      {next.map(key => {
        const toast = toasts.find(each => each.key === key);
        return <div key={key}>{toast && <ToastPlace>{toast}</ToastPlace>}</div>;
      })}
    </section>
  );
}

/** Keeps the space of a closed toast, so that the others don't move. */
function ToastPlace({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const place = box.current?.parentElement;
    if (!place) return;
    place.style.height = '';
    return () => {
      place.style.height = `${place.getBoundingClientRect().height}px`;
    };
  }, []);
  return <div ref={box}>{children}</div>;
}
