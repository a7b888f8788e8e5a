import { classes } from '../classes.ts';

type CountProps = {
  n: number;
  /** A total that asks for nothing. */
  calm?: boolean;
};

/** How much is waiting: "9+" above nine, nothing at zero. A calm total is always exact. */
export function Count({ n, calm }: CountProps) {
  if (n <= 0) return null;
  return <span className={classes('count', calm && 'calm')}>{n > 9 && !calm ? '9+' : n}</span>;
}
