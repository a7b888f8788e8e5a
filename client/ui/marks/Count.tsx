import { joinClasses } from '../joinClasses.ts';

type CountProps = {
  n: number;
  /** A total that doesn't need attention. Always shown exactly. */
  calm?: boolean;
};

/** A number of waiting items: "9+" above nine, hidden at zero. */
export function Count({ n, calm }: CountProps) {
  if (n <= 0) return null;
  return <span className={joinClasses('count', calm && 'calm')}>{n > 9 && !calm ? '9+' : n}</span>;
}
