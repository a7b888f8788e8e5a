import { useEffect, useState } from 'react';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { type GifAnswer, type GifProvider, type GifResult, searchGifs } from '../gifs/searchGifs.ts';
import styles from './picker.module.css';

const PROVIDERS: readonly (readonly [GifProvider, string])[] = [
  ['giphy', 'GIPHY'],
  ['klipy', 'KLIPY'],
];
const TYPING_PAUSE_MS = 350;
const RESULTS = 12;

type GifPaneProps = {
  onPick(gif: GifResult): void;
};

/** GIFs of both providers: what is popular, or what was searched for. */
export function GifPane({ onPick }: GifPaneProps) {
  const [query, setQuery] = useState('');
  /** Null while they are being asked. */
  const [answers, setAnswers] = useState<Readonly<Record<GifProvider, GifAnswer>> | null>(null);

  useEffect(() => {
    let isAwaited = true;
    setAnswers(null);
    const search = async () => {
      const found = await searchGifs(query, RESULTS);
      if (isAwaited) setAnswers(found);
    };
    const timer = setTimeout(search, query ? TYPING_PAUSE_MS : 0);
    return () => {
      isAwaited = false;
      clearTimeout(timer);
    };
  }, [query]);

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
        {PROVIDERS.map(([provider, name]) => {
          const answer = answers?.[provider];
          const text = textFor(name, answer);
          return (
            <section key={provider} aria-label={name} aria-busy={!answer}>
              <header>
                <b>{name}</b> <small>Powered by {name}</small>
              </header>
              {text && <p>{text}</p>}
              {answer?.gifs.map(gif => (
                <button key={gif.id} type="button" title={gif.title} onClick={() => onPick(gif)}>
                  <img src={gif.preview} alt={gif.title} loading="lazy" />
                </button>
              ))}
            </section>
          );
        })}
      </div>
    </>
  );
}

/** What stands in place of the GIFs, if anything does. */
function textFor(name: string, answer: GifAnswer | undefined): string {
  if (!answer) return `Loading ${name}…`;
  if (answer.error === 'rate-limited') return `${name} request limit reached. Try again later.`;
  if (answer.error) return `${name} is unavailable right now.`;
  return answer.gifs.length === 0 ? `No ${name} results.` : '';
}
