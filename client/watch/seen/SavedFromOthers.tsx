/*
 * Lists the collections that the user has saved from others, with buttons to open or remove each
 * one. A removal runs through `useAction` under the collection's token, and the row asks by the
 * same token whether it is busy. Afterwards the list is loaded again instead of being edited here,
 * so what is shown comes from the loaded bookmarks alone. Failures of loading and of removing
 * share one notice.
 */
import { Ellipsis, X } from 'lucide-react';
import type { WatchBookmark } from '#contract/library/watch.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Failure } from '#ui/notices/Failure.tsx';
import { initials } from '#ui/people/initials.ts';
import { SquareIcon } from '#ui/people/SquareIcon.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { NoTitles } from '../kit/NoTitles.tsx';
import { useWatchBookmarks } from '../library/useWatchLibrary.ts';
import { WATCH_FAILED, watchApi } from '../watchApi.ts';
import styles from './seen.module.css';

/**
 * The first six hex digits of the token, modulo the number of colours, pick the entry: a token
 * that starts with "00000a" gives 10 % 6 = 4, the fifth colour. Adding, removing or reordering
 * colours therefore gives existing collections different ones.
 */
const COLORS = ['#6a8f4f', '#b58a52', '#7a6bb0', '#4a8f9b', '#a8527e', '#3f8f6a'];

/** Returns a collection's colour. Derived from its token, so that it never changes. */
const getColor = (token: string) => COLORS[Number.parseInt(token.slice(0, 6), 16) % COLORS.length];

export function SavedFromOthers() {
  const { bookmarks, loading, error, reload } = useWatchBookmarks();
  const { isBusyWith, outcome, setOutcome, run } = useAction();
  const remove = ({ token }: WatchBookmark) =>
    run({ errorText: WATCH_FAILED, changed: token }, async () => {
      await watchApi.removeBookmark(token);
      // Awaited within the action, so that the action isn't over before the list has been
      // requested again. If the removal fails, this line isn't reached.
      await reload();
    });
  // Only loads the list again. A failed removal isn't repeated; its message is cleared, and the
  // user can press the row's button once more.
  const retry = () => {
    setOutcome(null);
    return reload();
  };
  // An error from loading takes precedence. A failed removal shows up only when loading has no
  // error of its own.
  const failure = error || outcome?.text;
  return (
    <section aria-label="Saved from others">
      <p className="muted">
        Collections friends shared with you. They stay up to date with the owner; your own progress is
        separate.
      </p>
      {failure && <Failure text={failure} action="Retry saved collections" onRetry={retry} />}
      {loading && <p role="status">Loading saved collections...</p>}
      <ul className={styles.saved}>
        {bookmarks.map(bookmark => (
          <li key={bookmark.token}>
            <Bookmark
              bookmark={bookmark}
              isRemoving={isBusyWith(bookmark.token)}
              onRemove={() => void remove(bookmark)}
            />
          </li>
        ))}
      </ul>
      {!loading && !error && bookmarks.length === 0 && (
        <NoTitles
          emoji="🔖"
          title="Nothing saved yet"
          text="Open a collection someone shared and choose Save collection to keep it here."
        />
      )}
    </section>
  );
}

type BookmarkProps = {
  bookmark: WatchBookmark;
  isRemoving: boolean;
  /**
   * Takes no argument, because the list has already bound the bookmark to it.
   */
  onRemove(): void;
};

/**
 * One saved collection. If its link is unavailable, it can't be opened and its count gives way to
 * a note, but the button for removing it stays usable. A name of nothing but spaces is empty after
 * trimming, so the icon falls back to a star.
 */
function Bookmark({ bookmark, isRemoving, onRemove }: BookmarkProps) {
  const { token, name, ownerName, count, available } = bookmark;
  return (
    <Card className={joinClasses(styles.bookmark, !available && styles.gone)}>
      <SquareIcon name={initials(name.trim(), 1) || '★'} color={getColor(token)} size={46} />
      <div className="grow">
        <b className="truncate" title={name}>
          {name}
        </b>
        <small>
          <bdi>{ownerName}</bdi>
          {` · ${available ? formatCount(count, 'title') : 'Link unavailable'}`}
        </small>
      </div>
      <Button
        size="small"
        aria-label="Open collection"
        disabled={!available}
        onClick={() => useWatchTarget.getState().open({ type: 'list', token })}
      >
        Open
      </Button>
      <IconButton
        label={`Remove saved collection ${name}`}
        data-tip="Remove bookmark"
        aria-busy={isRemoving || undefined}
        aria-disabled={isRemoving || undefined}
        onClick={onRemove}
      >
        {isRemoving ? <Ellipsis /> : <X />}
      </IconButton>
    </Card>
  );
}
