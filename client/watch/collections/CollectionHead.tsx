/*
 * Shows the head of one opened collection: its texts, its actions and a summary of how much has
 * been watched. All numbers are worked out from the entries on each render, so nothing here has to
 * be kept in step with them. The component changes nothing itself and reports each action to the
 * parent. Whether the collection is shared decides which link buttons appear: share and revoke, or
 * enable.
 */
import { Dices, Link, Pencil, Plus, Share2, Trash2, Unlink } from 'lucide-react';
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { MissingGenres } from '../library/MissingGenres.tsx';
import styles from './collection.module.css';
import { countWithStatus } from './shelves.ts';

type CollectionHeadProps = {
  collection: WatchCollection;
  /**
   * Blocks the actions that change the collection, and the random pick. Browsing, adding and
   * opening the share view stay available.
   */
  busy: boolean;
  onAdd(): void;
  onDiscover(): void;
  /**
   * Called with a random planned entry, not with one that the user chose.
   */
  onTrack(entry: WatchEntry): void;
  onEdit(): void;
  onShare(): void;
  onEnable(): void;
  onRevoke(): void;
  onDelete(): void;
  onLoadGenres(): void;
};

export function CollectionHead(props: CollectionHeadProps) {
  const { collection, busy, onTrack } = props;
  const { name, description, shared, entries } = collection;
  const finished = countWithStatus(entries, 'finished');
  const watching = countWithStatus(entries, 'watching');
  // Only planned titles can be picked at random. Without any, the pick button is not shown.
  const planned = entries.filter(({ status }) => status === 'planned');
  const pick = () => {
    // Math.random stays below 1, so the index never reaches the length: with 4 planned titles, 0.6
    // gives 2.4 and thus index 2. An empty list would give undefined, which the next line catches.
    const entry = planned[Math.floor(Math.random() * planned.length)];
    if (entry) onTrack(entry);
  };
  // Both bars are shares of all entries: 3 of 12 give 25%. An entry has one status, so together
  // they cannot exceed 100%, and the rest of the track stays empty. The minimum of 1 avoids 0 / 0,
  // which would give a width of NaN% for an empty collection.
  const part = (count: number) => ({ width: `${(count / Math.max(1, entries.length)) * 100}%` });
  return (
    <>
      <header className={styles.head}>
        <div>
          <span className="overline">{shared ? 'SHARED COLLECTION' : 'PRIVATE COLLECTION'}</span>
          <h2 className="heading">{name}</h2>
          {description && <p>{description}</p>}
          <p className="hint">
            {shared
              ? 'Anyone signed in with the link can view titles, progress and ratings.'
              : 'Only you can view this collection.'}
            {' Private notes stay private.'}
          </p>
        </div>
        <div>
          <div className={styles.actions}>
            <Button kind="quiet" onClick={props.onDiscover}>
              Browse Discover
            </Button>
            <Button onClick={props.onAdd}>
              <Plus />
              Add title
            </Button>
            {planned.length > 0 && (
              <Button kind="primary" disabled={busy} onClick={pick}>
                <Dices />
                Pick tonight's watch
              </Button>
            )}
          </div>
          <div className={styles.own}>
            {shared ? (
              <>
                <IconButton label="Share collection" onClick={props.onShare}>
                  <Share2 />
                </IconButton>
                <IconButton label="Revoke shared link" disabled={busy} onClick={props.onRevoke}>
                  <Unlink />
                </IconButton>
              </>
            ) : (
              <IconButton label="Enable shared link" disabled={busy} onClick={props.onEnable}>
                <Link />
              </IconButton>
            )}
            <IconButton label="Edit collection" disabled={busy} onClick={props.onEdit}>
              <Pencil />
            </IconButton>
            <IconButton
              label="Delete collection"
              className={styles.remove}
              disabled={busy}
              onClick={props.onDelete}
            >
              <Trash2 />
            </IconButton>
          </div>
        </div>
        <div className={styles.summary}>
          <ul aria-label="Collection summary">
            <li>
              <b>{entries.length}</b> {entries.length === 1 ? 'title' : 'titles'}
            </li>
            <li>
              <b>{finished}</b> watched
            </li>
            <li>
              <b>{watching}</b> in progress
            </li>
          </ul>
          <div className="progress" aria-hidden="true">
            <i style={part(finished)} />
            <i style={part(watching)} />
          </div>
        </div>
      </header>
      <MissingGenres
        entries={entries}
        text="Some older titles need their catalog genres loaded."
        busy={busy}
        onLoad={props.onLoadGenres}
      />
    </>
  );
}
