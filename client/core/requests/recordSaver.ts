import { createQueue, ignoreFailure } from '../async.ts';
import { isEqual } from '../records/equalRecords.ts';

/** Returns the changes that someone else has overwritten with the old values. */
const getUndoneChanges = <Stored extends object>(now: Stored, before: Stored, changes: Partial<Stored>) =>
  Object.fromEntries(
    Object.entries(changes).filter(([name, value]) => {
      const oldValue = before[name as keyof Stored];
      return isEqual(now[name as keyof Stored], oldValue) && !isEqual(value, oldValue);
    }),
  ) as Partial<Stored>;

/**
 * Use this for endpoints that store a whole record which other people can change, too. Each save loads the stored record
 * and changes only the fields that the user has changed. Saves run one after the other. Someone else may have loaded the
 * record before a save and stored it afterwards, with the old values. So each save is followed by a check, and changes that
 * were undone are saved again.
 */
export function createRecordSaver<Id extends readonly unknown[], Stored extends object, Answer>(
  load: (...id: Id) => Promise<Stored>,
  send: (whole: Stored, ...id: Id) => Promise<Answer>,
): (getChanges: (stored: Stored) => Partial<Stored>, ...id: Id) => Promise<Answer> {
  const enqueue = createQueue();
  return (getChanges, ...id) => {
    let saved: { readonly before: Stored; readonly changes: Partial<Stored> } | undefined;
    const saving = enqueue(async () => {
      const before = await load(...id);
      const changes = getChanges(before);
      const answer = await send({ ...before, ...changes }, ...id);
      saved = { before, changes };
      return answer;
    });
    const checking = enqueue(async () => {
      if (!saved) return;
      const now = await load(...id);
      const undone = getUndoneChanges(now, saved.before, saved.changes);
      if (Object.keys(undone).length > 0) await send({ ...now, ...undone }, ...id);
    });
    void ignoreFailure(checking, 'the save itself has worked');
    return saving;
  };
}
