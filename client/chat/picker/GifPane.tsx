/*
 * Shows one search field above a section of results for each GIF provider. The query is held in
 * the outer component and handed to both sections, and each section loads its own results for it.
 * A provider that fails or reaches its limit therefore shows its error in its own section, while
 * the other can still show GIFs. A click on a result hands the whole GIF to `onPick`.
 */
import { useState } from 'react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { Failure } from '#core/requests/failure.ts';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { type GifProvider, type GifResult, searchGifProvider } from '../gifs/searchGifs.ts';
import styles from './picker.module.css';

/**
 * The first value goes into the request, and the second is the name that the user reads. The
 * sections appear in this order.
 */
const PROVIDERS: readonly (readonly [GifProvider, string])[] = [
  ['giphy', 'GIPHY'],
  ['klipy', 'KLIPY'],
];
const TYPING_PAUSE_MS = 350;
const RESULTS = 12;

type GifPaneProps = {
  onPick(gif: GifResult): void;
};

/** GIFs from both providers: popular ones, or search results. */
export function GifPane({ onPick }: GifPaneProps) {
  const [query, setQuery] = useState('');

  return (
    <>
      <div>
        <small className={styles.note}>Searches GIPHY and KLIPY</small>
        <SearchField
          label="Search GIFs"
          placeholder="Search KLIPY"
          value={query}
          onChange={setQuery}
          autoFocus={hasOwnKeyboard()}
        />
      </div>
      <div className={`scroll ${styles.pane} ${styles.gifs}`}>
        {PROVIDERS.map(([provider, name]) => (
          <ProviderResults key={provider} provider={provider} name={name} query={query} onPick={onPick} />
        ))}
      </div>
    </>
  );
}

type ProviderResultsProps = GifPaneProps & {
  readonly provider: GifProvider;
  readonly name: string;
  readonly query: string;
};

function ProviderResults({ provider, name, query, onPick }: ProviderResultsProps) {
  // The query is the key of what is loaded, and `load` uses the same value. Typed text gets a
  // pause of 350 ms, but an empty query gets none, so the first results aren't held back.
  const gifs = useLoaded(query, {
    load: () => searchGifProvider(query, RESULTS, provider),
    // Status 429 means too many requests, so the text asks the user to wait. Other failures get
    // the general text.
    getErrorText: failure =>
      failure instanceof Failure && failure.status === 429
        ? `${name} request limit reached. Try again later.`
        : `${name} is unavailable right now.`,
    pauseMs: query ? TYPING_PAUSE_MS : 0,
  });
  return (
    <section aria-label={name} aria-busy={!gifs.data && !gifs.error}>
      <header>
        <b>{name}</b> <small>Powered by {name}</small>
      </header>
      <Loaded from={gifs} loading={<p>Loading {name}…</p>} empty={<p>No {name} results.</p>}>
        {found =>
          found.map(gif => (
            <button key={gif.id} type="button" title={gif.title} onClick={() => onPick(gif)}>
              <img src={gif.preview} alt={gif.title} loading="lazy" />
            </button>
          ))
        }
      </Loaded>
    </section>
  );
}
