import { inTurn } from '../async.ts';

/**
 * For endpoints that take a whole record, which others change too: a save carries only what was touched, laid over what is
 * stored now. Of two saves at once, the second knows of the first.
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
