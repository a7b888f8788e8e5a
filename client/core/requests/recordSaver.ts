import { createQueue } from '../async.ts';

/**
 * Use this for endpoints that store a whole record which other people can change, too. Each save loads the stored record
 * and changes only the fields that the user has changed. Saves run one after the other.
 */
export function createRecordSaver<Id extends readonly unknown[], Stored extends object, Answer>(
  load: (...id: Id) => Promise<Stored>,
  send: (whole: Stored, ...id: Id) => Promise<Answer>,
): (getChanges: (stored: Stored) => Partial<Stored>, ...id: Id) => Promise<Answer> {
  const enqueue = createQueue();
  return (getChanges, ...id) =>
    enqueue(async () => {
      const stored = await load(...id);
      return send({ ...stored, ...getChanges(stored) }, ...id);
    });
}
