import { classes } from '../classes.ts';

/** A dot that glows: somebody is here right now. */
export const LiveDot = () => <i className="livedot" />;

/** Bars that move: somebody is listening or playing. */
export const Equaliser = () => (
  <span className="equaliser" aria-hidden="true">
    <i />
    <i />
    <i />
  </span>
);

/** Dots that jump: somebody is typing. */
export const TypingDots = () => (
  <span className="dots" aria-hidden="true">
    <i />
    <i />
    <i />
  </span>
);

/** How good a connection is, from no bar to four. */
export const SignalBars = ({ lit }: { lit: number }) => (
  <span className="bars" aria-hidden="true">
    {[1, 2, 3, 4].map(bar => (
      <i key={bar} className={classes(bar <= lit && 'lit')} />
    ))}
  </span>
);
