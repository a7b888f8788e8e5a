import { createQueue, ignoreFailure } from '../async.ts';
import { isEqual } from '../records/equalRecords.ts';

/** What of a change is no longer there: its fields are as they were before. */
const undoneIn = <Stored extends object>(now: Stored, before: Stored, changes: Partial<Stored>) =>
  Object.fromEntries(
    Object.entries(changes).filter(([name, value]) => {
      const old = before[name as keyof Stored];
      return isEqual(now[name as keyof Stored], old) && !isEqual(value, old);
    }),
  ) as Partial<Stored>;

/**
 * For endpoints that take a whole record, which others change too: each save loads the stored record, and changes only the
 * fields that were touched. Two saves at once run one after the other.
 *
 * Somebody else may have loaded the record before a save and stored it after, with the old values in it. So each save is
 * followed by another look, and what was undone is saved again.
 */
export function createRecordSaver<Id extends readonly unknown[], Stored extends object, Answer>(
  load: (...id: Id) => Promise<Stored>,
  send: (whole: Stored, ...id: Id) => Promise<Answer>,
): (touched: (stored: Stored) => Partial<Stored>, ...id: Id) => Promise<Answer> {
  const oneByOne = createQueue();
  return (touched, ...id) => {
    let saved: { readonly before: Stored; readonly changes: Partial<Stored> } | undefined;
    const saving = oneByOne(async () => {
      const before = await load(...id);
      const changes = touched(before);
      const answer = await send({ ...before, ...changes }, ...id);
      saved = { before, changes };
      return answer;
    });
    const looking = oneByOne(async () => {
      if (!saved) return;
      const now = await load(...id);
      const undone = undoneIn(now, saved.before, saved.changes);
      if (Object.keys(undone).length > 0) await send({ ...now, ...undone }, ...id);
    });
    void ignoreFailure(looking, 'the save itself has worked');
    return saving;
  };
}
