import { type ReactNode, useRef } from 'react';
import { useFadingExit } from '../layers/leaveBehind.ts';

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

/** Where toasts gather: the window's lower right corner, on phones its top. */
export function ToastStack({ label, children }: { label: string; children: ReactNode }) {
  return (
    <section className="toasts" aria-label={label} data-notice>
      {children}
    </section>
  );
}
