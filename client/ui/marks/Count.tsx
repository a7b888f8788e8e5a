import { joinClasses } from '../joinClasses.ts';

type CountProps = {
  n: number;
  /** For a total that doesn't need attention. Always shows the exact number. */
  calm?: boolean;
};

/** A number of waiting items: "9+" above nine, hidden at zero. */
export function Count({ n, calm }: CountProps) {
  if (n <= 0) return null;
  return <span className={joinClasses('count', calm && 'calm')}>{n > 9 && !calm ? '9+' : n}</span>;
}
