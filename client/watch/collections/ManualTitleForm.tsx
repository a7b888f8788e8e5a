import { useState } from 'react';
import type { WatchCollection, WatchKind } from '#contract/library/watch.ts';
import { FormNoticeLine } from '#parts/forms/FormNotice.tsx';
import { useAction } from '#parts/forms/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { WatchModal } from '../kit/WatchModal.tsx';
import { WATCH_FAILED, watchApi } from '../watchApi.ts';
import styles from './collection.module.css';

type ManualTitleFormProps = {
  collectionId: WatchCollection['id'];
  onAdded(collection: WatchCollection): void;
  onClose(): void;
};

const KINDS = [
  { value: 'tv', text: 'TV show' },
  { value: 'movie', text: 'Movie' },
] as const;

/** Adds what no catalogue knows. */
export function ManualTitleForm({ collectionId, onAdded, onClose }: ManualTitleFormProps) {
  const [title, setTitle] = useState('');
  const [kind, setKind] = useState<WatchKind>('tv');
  const [genres, setGenres] = useState('');
  const { busy, notice, run } = useAction();
  const isBlank = title.trim() === '';
  const add = () =>
    run(WATCH_FAILED, async () => {
      const names = genres
        .split(',')
        .map(genre => genre.trim())
        .filter(genre => genre !== '');
      onAdded(await watchApi.addTyped(collectionId, kind, title, names));
      return undefined;
    });
  return (
    <WatchModal
      compact
      label="Add a manual title"
      hint="For a title you cannot find in Discover. Manual entries do not have catalog artwork, episode lists or viewing-provider data."
      busy={busy}
      onClose={onClose}
      onSubmit={() => !isBlank && void add()}
      actions={
        <Button type="submit" kind="primary" disabled={isBlank} busy={busy && 'Adding...'}>
          Add title
        </Button>
      }
    >
      <Field
        label="Manual title"
        placeholder="A show, anime, documentary..."
        required
        maxLength={200}
        disabled={busy}
        value={title}
        onChange={({ currentTarget: { value } }) => setTitle(value)}
      />
      <div className={styles.pair}>
        <Select
          label="Type"
          aria-label="Manual type"
          disabled={busy}
          value={kind}
          choices={KINDS}
          onChange={setKind}
        />
        <Field
          label="Genres (optional)"
          aria-label="Manual genres"
          aria-labelledby={undefined}
          placeholder="Drama, Documentary..."
          maxLength={509}
          disabled={busy}
          value={genres}
          onChange={({ currentTarget: { value } }) => setGenres(value)}
        />
      </div>
      <FormNoticeLine notice={notice} />
    </WatchModal>
  );
}
