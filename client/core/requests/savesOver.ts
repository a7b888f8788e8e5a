import { inTurn } from '../async.ts';

/**
 * For endpoints that take a whole record, which others change too: each save loads the stored record, and changes only the
 * fields that were touched. Two saves at once run one after the other.
 */
export function savesOver<Id extends readonly unknown[], Stored, Answer>(
  load: (...id: Id) => Promise<Stored>,
  send: (whole: Stored, ...id: Id) => Promise<Answer>,
): (touched: (stored: Stored) => Partial<Stored>, ...id: Id) => Promise<Answer> {
  const oneByOne = inTurn();
  return (touched, ...id) =>
    oneByOne(async () => {
      const stored = await load(...id);
      return send({ ...stored, ...touched(stored) }, ...id);
    });
}
