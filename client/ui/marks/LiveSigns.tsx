import { joinClasses } from '../joinClasses.ts';

/** A glowing dot: someone is here right now. */
export const LiveDot = () => <i className="livedot" />;

/** Moving bars: someone is listening to or playing something. */
export const Equaliser = () => (
  <span className="equaliser" aria-hidden="true">
    <i />
    <i />
    <i />
  </span>
);

export const TypingDots = () => (
  <span className="dots" aria-hidden="true">
    <i />
    <i />
    <i />
  </span>
);

/** Connection quality, from no bars to four. */
export const SignalBars = ({ lit }: { lit: number }) => (
  <span className="bars" aria-hidden="true">
    {[1, 2, 3, 4].map(bar => (
      <i key={bar} className={joinClasses(bar <= lit && 'lit')} />
    ))}
  </span>
);
