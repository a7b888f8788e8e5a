import { useState } from 'react';
import type { WatchCollection } from '#contract/library/watch.ts';
import { FormNoticeLine } from '#parts/forms/FormNotice.tsx';
import { useAction } from '#parts/forms/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { WatchModal } from '../kit/WatchModal.tsx';
import { WATCH_FAILED } from '../watchApi.ts';

type Texts = Pick<WatchCollection, 'name' | 'description'>;

type CollectionFormProps = {
  title: string;
  /** What the collection is called so far. */
  before?: Texts;
  onSave(texts: Texts): Promise<WatchCollection>;
  onSaved(collection: WatchCollection): void;
  onClose(): void;
};

const NOTHING: Texts = { name: '', description: '' };

/** Names a collection. */
export function CollectionForm({ title, before = NOTHING, onSave, onSaved, onClose }: CollectionFormProps) {
  const [texts, setTexts] = useState(before);
  const { busy, notice, run } = useAction();
  const isBlank = texts.name.trim() === '';
  const save = () =>
    run(WATCH_FAILED, async () => {
      onSaved(await onSave(texts));
      return undefined;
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
        value={texts.name}
        onChange={({ currentTarget: { value } }) => setTexts({ ...texts, name: value })}
      />
      <TextArea
        label="Description"
        rows={3}
        maxLength={300}
        value={texts.description}
        onChange={({ currentTarget: { value } }) => setTexts({ ...texts, description: value })}
      />
      <FormNoticeLine notice={notice} />
    </WatchModal>
  );
}
