/*
 * Edits the name and description of a collection in a modal, for a new collection as well as an
 * existing one. The form holds the texts until they are submitted, and the caller decides through
 * onSave how they are stored. The stored collection then goes to onSaved, while a failure leaves
 * the form open with its texts and an error line.
 */
import type { WatchCollection } from '#contract/library/watch.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { WatchModal } from '../kit/WatchModal.tsx';
import { WATCH_FAILED } from '../watchApi.ts';

type Texts = Pick<WatchCollection, 'name' | 'description'>;

type CollectionFormProps = {
  title: string;
  /** The current name and description. Missing for a new collection. */
  existing?: Texts;
  /**
   * Must reject if saving fails, because only a rejection keeps onSaved from being called.
   */
  onSave(texts: Texts): Promise<WatchCollection>;
  onSaved(collection: WatchCollection): void;
  onClose(): void;
};

export function CollectionForm({ title, existing, onSave, onSaved, onClose }: CollectionFormProps) {
  // The existing texts are only the starting values of the fields. Missing ones start out empty.
  const { fields: texts, edit } = useEdit<Texts>({
    name: existing?.name ?? '',
    description: existing?.description ?? '',
  });
  const { busy, outcome, isMounted, run } = useAction();
  // A name of nothing but spaces counts as blank. The trimmed text is only used for this check,
  // and onSave gets the name as typed. Both the button and the submit handler check it.
  const isBlank = texts.name.trim() === '';
  const save = () =>
    run({ errorText: WATCH_FAILED }, async () => {
      const saved = await onSave(texts);
      // The form can be closed while the request is running. The collection is saved even then,
      // but the caller is no longer told, so a late answer cannot act on a form that is gone.
      if (isMounted()) onSaved(saved);
    });
  return (
    <WatchModal
      compact
      label={title}
      onClose={onClose}
      onSubmit={() => !isBlank && void save()}
      actions={
        <Button type="submit" kind="primary" disabled={isBlank} busy={busy && 'Saving...'}>
          Save collection
        </Button>
      }
    >
      <Field
        label="Name"
        required
        maxLength={80}
        // Read-only while saving, because the form closes afterwards and would lose the text.
        readOnly={busy}
        value={texts.name}
        onChange={({ currentTarget: { value } }) => edit({ name: value })}
      />
      <TextArea
        label="Description"
        rows={3}
        maxLength={300}
        readOnly={busy}
        value={texts.description}
        onChange={({ currentTarget: { value } }) => edit({ description: value })}
      />
      {outcome && <OutcomeLine {...outcome} />}
    </WatchModal>
  );
}
