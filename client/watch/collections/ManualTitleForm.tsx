/*
 * Collects a title, its type and its genres by hand and adds them to a collection. Submitting
 * splits the genres, sends the request, waits for the parent to refresh through onAdded and then
 * closes the dialog. A failure keeps the dialog open with the typed values.
 */
import type { WatchCollection, WatchKind } from '#contract/library/watch.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { WatchModal } from '../kit/WatchModal.tsx';
import { WATCH_FAILED, watchApi } from '../watchApi.ts';
import styles from './collection.module.css';

type ManualTitleFormProps = {
  collectionId: WatchCollection['id'];
  /**
   * Awaited within the action, so the dialog stays busy until it has finished.
   */
  onAdded(): Promise<void>;
  onClose(): void;
};

const KINDS = [
  { value: 'tv', text: 'TV show' },
  { value: 'movie', text: 'Movie' },
] as const;

/**
 * The genres are the raw text of the field and are split only on submit.
 */
type TitleForm = { readonly title: string; readonly kind: WatchKind; readonly genres: string };

const NOTHING: TitleForm = { title: '', kind: 'tv', genres: '' };

/** Adds a title that isn't in the catalogue. */
export function ManualTitleForm({ collectionId, onAdded, onClose }: ManualTitleFormProps) {
  const { fields, edit } = useEdit(NOTHING);
  const { title, kind, genres } = fields;
  const { busy, outcome, run } = useAction();
  // Spaces alone count as blank. The check guards the button and onSubmit alike.
  const isBlank = title.trim() === '';
  const add = async () => {
    const isAdded = await run({ errorText: WATCH_FAILED }, async () => {
      // Splits at commas and drops empty parts: "Drama, , Documentary," gives Drama and
      // Documentary, and an empty field gives an empty list.
      const names = genres
        .split(',')
        .map(genre => genre.trim())
        .filter(genre => genre !== '');
      // Passes null because a manual title has no catalogue entry. The title is sent as typed,
      // since the trimmed text serves only the blank check.
      await watchApi.add(collectionId, kind, null, title, names);
      await onAdded();
    });
    // After a failure the form stays open and shows the message.
    if (isAdded) onClose();
  };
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
        readOnly={busy}
        value={title}
        onChange={({ currentTarget: { value } }) => edit({ title: value })}
      />
      <div className={styles.pair}>
        <Select
          label="Type"
          aria-label="Manual type"
          disabled={busy}
          value={kind}
          choices={KINDS}
          onChange={chosen => edit({ kind: chosen })}
        />
        <Field
          label="Genres (optional)"
          aria-label="Manual genres"
          aria-labelledby={undefined}
          placeholder="Drama, Documentary..."
          maxLength={509}
          readOnly={busy}
          value={genres}
          onChange={({ currentTarget: { value } }) => edit({ genres: value })}
        />
      </div>
      {outcome && <OutcomeLine {...outcome} />}
    </WatchModal>
  );
}
