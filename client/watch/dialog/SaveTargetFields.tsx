/*
 * Renders the choice of collection that saved titles go to, from state that `useSaveTarget` owns;
 * nothing is kept here. While `NEW_COLLECTION` is chosen and the lists aren't loading, a field for
 * the name of the new collection appears too. `busy` locks both controls, so the user can't change
 * the target during a save. If the lists can't be loaded, the error appears below with a way to
 * retry.
 */
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { NEW_COLLECTION, type SaveTarget } from './useSaveTarget.ts';

type SaveTargetFieldsProps = {
  label: string;
  target: SaveTarget;
  busy: boolean;
};

/** Lets the user choose the collection for saved titles, or enter the name of a new one. */
export function SaveTargetFields({ label, target, busy }: SaveTargetFieldsProps) {
  const { lists, chosen, choose, name, setName } = target;
  return (
    <>
      <Select
        label={label}
        aria-label="Save to collection"
        disabled={busy || lists.loading}
        value={chosen}
        choices={[
          { value: NEW_COLLECTION, text: 'Create a new collection' },
          ...lists.data.map(list => ({ value: `${list.id}`, text: list.name })),
        ]}
        onChange={choose}
      />
      {chosen === NEW_COLLECTION && !lists.loading && (
        <Field
          aria-label="New collection name"
          placeholder="My watchlist"
          maxLength={80}
          readOnly={busy}
          value={name}
          onChange={({ currentTarget: { value } }) => setName(value)}
        />
      )}
      {lists.error && <Failure text={lists.error} action="Retry" onRetry={lists.reload} />}
    </>
  );
}
