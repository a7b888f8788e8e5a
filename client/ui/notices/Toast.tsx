import { Children, isValidElement, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useFadingExit } from '../layers/leaveBehind.ts';
import { noteSurprise } from '../layoutShifts.ts';

type ToastProps = {
  /** Who or what it is about: an avatar, a place. */
  picture: ReactNode;
  /** A word or two above the title. */
  over?: ReactNode;
  title: ReactNode;
  text?: ReactNode;
  /** The button that dismisses it. */
  end?: ReactNode;
  actions?: ReactNode;
  /** For how many milliseconds its owner shows it. A line tells how much of that is left. */
  lasts?: number;
};

/** A piece of news that floats in for a while. */
export function Toast({ picture, over, title, text, end, actions, lasts }: ToastProps) {
  const box = useRef<HTMLDivElement>(null);
  useFadingExit(box);
  useLayoutEffect(() => noteSurprise(box.current), []);
  return (
    <div ref={box} className="float toast" role="status">
      {picture}
      <div className="grow">
        {over && <span className="over">{over}</span>}
        <p className="heading">{title}</p>
        {text && <p className="dim">{text}</p>}
        {actions && <div className="actions">{actions}</div>}
      </div>
      {end}
      {lasts && <i className="left" style={{ animationDuration: `${lasts}ms` }} />}
    </div>
  );
}

/** So many places fit into a low window, too. */
const PLACES = 4;

/**
 * Where toasts gather: the window's lower right corner, on phones its top. They come and go by themselves, so each stays
 * where it is: a new one stands beyond the others, and one that goes leaves its place free until those beyond it are gone.
 * Only before a new one would leave the window, they move together.
 */
export function ToastStack({ label, children }: { label: string; children: ReactNode }) {
  const toasts = Children.toArray(children).filter(isValidElement);
  const keys = toasts.map(({ key }) => key);
  const [places, setPlaces] = useState<typeof keys>([]);
  const held = places.slice(0, places.findLastIndex(key => keys.includes(key)) + 1);
  const all = [...held, ...keys.filter(key => !held.includes(key))];
  const next = all.length > PLACES ? all.filter(key => keys.includes(key)) : all;
  if (next.join() !== places.join()) setPlaces(next);
  return (
    <section className="toasts" aria-label={label} data-notice>
      {next.map(key => {
        const toast = toasts.find(each => each.key === key);
        return <div key={key}>{toast && <Standing>{toast}</Standing>}</div>;
      })}
    </section>
  );
}

/** Leaves its place as high as it was. */
function Standing({ children }: { children: ReactNode }) {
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
