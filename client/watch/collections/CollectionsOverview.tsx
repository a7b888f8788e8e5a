/*
 * Renders the start page of the collections: a hero with figures and posters, a shelf of titles in
 * progress and a card for each collection. Two sources meet here. The lists decide which
 * collections appear and how many there are, while the collections bring the titles, from which
 * posters, counts and progress are worked out. Until those titles are there, or if they can't be
 * loaded, the page shows dashes and passes no entries to the shelves, but each collection can
 * still be opened.
 */
import { ArrowRight, Plus } from 'lucide-react';
import { useMemo } from 'react';
import type { WatchCollection, WatchCollectionSummary } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import { useCatalogStatus } from '../discover/useCatalog.ts';
import { WatchHero } from '../kit/WatchHero.tsx';
import { WatchPoster } from '../kit/WatchPoster.tsx';
import { watchProgressText } from '../watchTexts.ts';
import { CollectionShelf } from './CollectionShelf.tsx';
import styles from './overview.module.css';
import { countWithStatus, getShelfTitles } from './shelves.ts';

type CollectionsOverviewProps = {
  lists: readonly WatchCollectionSummary[];
  /** Collections with their titles. Empty until the library has loaded. */
  collections: readonly WatchCollection[];
  /**
   * Tells only about the collections with their titles. The parent renders this page after the
   * lists have finished loading.
   */
  loading: boolean;
  /** True if the library could not be loaded. */
  unavailable: boolean;
  onChoose(id: Opaque): void;
  onCreate(): void;
  onDiscover(): void;
};

/**
 * Applied after titles without a poster are left out, so those take up no place in the fan.
 */
const MAX_POSTERS = 4;
/**
 * The shelf shows the most recently changed titles, as the watching array is sorted that way.
 */
const MAX_WATCHING = 3;

export function CollectionsOverview(props: CollectionsOverviewProps) {
  const { lists, collections, loading, unavailable, onChoose, onCreate, onDiscover } = props;
  // Without a catalogue, the button that opens it is hidden.
  const hasCatalog = useCatalogStatus().data?.configured !== false;
  // Both flags are needed, because an empty collections array looks the same while loading, after
  // a failure and for a user who has none.
  const isReady = !loading && !unavailable;
  // Filtering, sorting and removing duplicates run again only when one of the two arrays is a new
  // object.
  const { titles, watching } = useMemo(() => getShelfTitles(lists, collections), [lists, collections]);
  // Titles arrive with the latest change first. If only the second of six has no poster, the fan
  // shows the first, third, fourth and fifth.
  const strip = isReady ? titles.filter(({ poster }) => poster).slice(0, MAX_POSTERS) : [];
  // Pairs of value and label. A dash stands for a figure that isn't known, so that it can't be
  // taken for zero: with one title the second pair is 1 and "unique title", while loading it is a
  // dash and "unique titles". The watching figure goes by each title's latest state, whereas the
  // shelf below picks the watching entries before duplicates are removed. A title last changed to
  // planned in one collection and still watching in another is therefore on the shelf but not in
  // the figure.
  const stats = [
    [lists.length, lists.length === 1 ? 'collection' : 'collections'],
    [isReady ? titles.length : '—', isReady && titles.length === 1 ? 'unique title' : 'unique titles'],
    [isReady ? countWithStatus(titles, 'watching') : '—', 'watching'],
    [isReady ? countWithStatus(titles, 'planned') : '—', 'up next'],
  ] as const;
  // While the catalogue's status is unknown, hasCatalog is true and the button to Discover is
  // shown. When that button is hidden, New collection becomes the primary one.
  return (
    <>
      <WatchHero
        label="Your collection library"
        overline="CURATED BY YOU"
        title="Your stories, all in one place."
        text="A little cinema of your own. Keep the next obsession close, pick up a favourite, or build a list for movie night."
        stats={stats}
        statsLabel="Library summary"
        picture={
          <div className={styles.fan}>
            {strip.map(({ id, poster, title }) => (
              <WatchPoster key={id} poster={poster} title={title} />
            ))}
            {strip.length === 0 && <Ticket />}
          </div>
        }
      >
        <div className={styles.actions}>
          {hasCatalog && (
            <Button kind="primary" onClick={onDiscover}>
              Find your next watch
              <ArrowRight />
            </Button>
          )}
          <Button kind={hasCatalog ? undefined : 'primary'} onClick={onCreate}>
            <Plus />
            New collection
          </Button>
        </div>
        {!isReady && (
          <p className={styles.note}>
            {unavailable
              ? 'Preview and progress data unavailable. Your collections can still be opened below.'
              : 'Loading your posters and progress...'}
          </p>
        )}
      </WatchHero>
      {isReady && watching.length > 0 && (
        <section aria-label="Continue watching">
          <ShelfHead
            overline="BACK TO THE GOOD PART"
            title="Continue watching"
            note="Open a collection to update your progress"
          />
          <div className={styles.next}>
            {watching.slice(0, MAX_WATCHING).map(({ collection, entry }) => (
              <CardButton
                key={entry.id}
                className={styles.going}
                aria-label={`Continue watching ${entry.title}`}
                onClick={() => onChoose(collection.id)}
              >
                <WatchPoster poster={entry.poster} title={entry.title} />
                <span className="grow">
                  <small className="truncate">{collection.name}</small>
                  <b className="truncate">{entry.title}</b>
                  <small>{watchProgressText(entry)}</small>
                  <span className={styles.go}>
                    Open collection
                    <ArrowRight className="icon-tiny" />
                  </span>
                </span>
              </CardButton>
            ))}
          </div>
        </section>
      )}
      <section aria-label="Your collections">
        <ShelfHead
          overline="YOUR PERSONAL SHELVES"
          title="Made for your kind of watching"
          note="Private by default. Share only when you choose."
        />
        <div className={styles.shelves}>
          {lists.map(list => (
            <CollectionShelf
              key={list.id}
              list={list}
              entries={(isReady && collections.find(({ id }) => id === list.id)?.entries) || []}
              onOpen={() => onChoose(list.id)}
            />
          ))}
          <CardButton className={styles.fresh} onClick={onCreate}>
            <Plus />
            <b>{lists.length > 0 ? 'A new mood. A new collection.' : 'Start your first collection'}</b>
            <span>
              Weekend films, anime to finish, or something to watch together. Make a shelf that feels like
              you.
            </span>
            <span className={styles.go}>
              Create collection
              <ArrowRight className="icon-tiny" />
            </span>
          </CardButton>
        </div>
      </section>
    </>
  );
}

/**
 * Fills the place of the posters when there are none, also while the library is loading.
 */
const Ticket = () => (
  <div className={styles.ticket}>
    <span>WATCH</span>
    <b>YOUR NEXT</b>
    <b>GREAT STORY</b>
    <i>✦</i>
  </div>
);

type ShelfHeadProps = { readonly overline: string; readonly title: string; readonly note: string };

const ShelfHead = ({ overline, title, note }: ShelfHeadProps) => (
  <header className={styles.head}>
    <div>
      <span className="overline">{overline}</span>
      <h2 className="heading">{title}</h2>
    </div>
    <small>{note}</small>
  </header>
);
