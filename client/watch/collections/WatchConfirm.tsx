/*
 * Describes changes that need a yes from the user and shows the dialog that asks for it. Each
 * factory builds the texts and a run function that sends the request and then tells the caller.
 * Nothing is sent until the dialog calls run. The type and the component share one name, so a
 * single import brings both.
 */
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import { useAction } from '#core/actions/useAction.ts';
import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';
import { WATCH_FAILED, watchApi } from '../watchApi.ts';

/** A change that must be confirmed, because it can't be undone or others will see it. */
export type WatchConfirm = {
  readonly title: string;
  readonly text: string;
  readonly action: string;
  readonly danger: boolean;
  run(): Promise<void>;
};

type Done = (collection: WatchCollection) => void;

export const enableLink = (collection: WatchCollection, onDone: Done): WatchConfirm => ({
  title: 'Share this collection?',
  text: `Enable a read-only link for “${collection.name}”. Any signed-in Quorvel user with the link can view titles, progress and ratings. Private notes stay private. You can revoke access anytime.`,
  action: 'Enable shared link',
  danger: false,
  // The answer is the updated collection, which goes straight to onDone, so no reload is needed.
  run: async () => onDone(await watchApi.update(collection, { shared: true })),
});

export const deleteCollection = (
  { id, name, entries }: WatchCollection,
  onDone: () => Promise<void>,
): WatchConfirm => ({
  title: 'Delete collection?',
  text: `“${name}” and all ${entries.length} saved titles will be permanently deleted. Any shared link will stop working. This cannot be undone.`,
  action: 'Delete collection',
  danger: true,
  // The caller is told only after the deletion has succeeded. Its promise is awaited too, so the
  // dialog closes after the caller has refreshed.
  async run() {
    await watchApi.remove(id);
    await onDone();
  },
});

export const removeTitle = (
  { id, name }: WatchCollection,
  entry: WatchEntry,
  onDone: () => Promise<void>,
): WatchConfirm => ({
  title: 'Remove title?',
  text: `Remove “${entry.title}” from “${name}”? Progress, rating and notes in this collection will be deleted.`,
  action: 'Remove title',
  danger: true,
  // Hands over no collection, unlike enableLink, so the caller has to load the entries again.
  async run() {
    await watchApi.removeEntry(id, entry.id);
    await onDone();
  },
});

type WatchConfirmProps = {
  confirm: WatchConfirm;
  onClose(): void;
};

export function WatchConfirm({ confirm, onClose }: WatchConfirmProps) {
  const { busy, outcome, run } = useAction();
  // Closes only on success. After a failure the dialog stays, shows the error and can be confirmed
  // again.
  const makeChange = async () => {
    if (await run({ errorText: WATCH_FAILED }, () => confirm.run())) onClose();
  };
  return (
    <ConfirmDialog
      title={confirm.title}
      confirm={confirm.action}
      danger={confirm.danger}
      busy={busy && 'Working...'}
      error={outcome?.text}
      onConfirm={makeChange}
      onClose={onClose}
    >
      {confirm.text}
    </ConfirmDialog>
  );
}
