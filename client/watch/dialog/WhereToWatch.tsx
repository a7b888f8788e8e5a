/*
 * Shows the providers of a title for one country, in a section that the user unfolds. Data loads
 * in two steps: opening the section loads the countries, `chooseCountry` picks one of them, and
 * that country completes the key with which the providers load. Choosing another country changes
 * only the second key, so the countries aren't loaded again. `Providers` then lists the result by
 * way of payment.
 */
import { ArrowUpRight, ChevronDown, MonitorPlay } from 'lucide-react';
import { useState } from 'react';
import type { WatchKind, WatchProvider, WatchProviders } from '#contract/library/watch.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { watchErrorText as getErrorText, watchApi } from '../watchApi.ts';
import { chooseCountry, groupProviders } from './providers.ts';
import styles from './where.module.css';

type WhereToWatchProps = { readonly kind: WatchKind; readonly id: number };

/** Shows where a title can be streamed, rented or bought in a country. Loads nothing until the user opens it. */
export function WhereToWatch({ kind, id }: WhereToWatchProps) {
  const [isOpen, setIsOpen] = useState(false);
  // Stays as the user set it, even if the country is missing from a later list; `chooseCountry`
  // then falls back to another one.
  const [chosen, setChosen] = useState('');
  // Changes each time the section is opened, so that its content loads again.
  const [opening, setOpening] = useState(0);
  // The key is null while the section is closed. The first opening makes it "1", the second "2".
  const regions = useLoaded(isOpen ? `${opening}` : null, { load: watchApi.regions, getErrorText });
  // Undefined until the countries have loaded, and empty if none are listed. Both keep the key
  // below null, so no providers are requested without a country. With DE and GB listed, nothing
  // chosen and the language en-GB, this is GB.
  const country = regions.data && chooseCountry(regions.data, chosen, navigator.language);
  const providers = useLoaded(country ? `${kind} ${id} ${country} ${opening}` : null, {
    load: () => watchApi.providers(kind, id, country ?? ''),
    getErrorText,
  });
  // An error of the countries comes first, because the providers depend on them. The retry button
  // thus reloads the request whose error is shown.
  const { error, reload } = regions.error ? regions : providers;
  const name = regions.data?.find(({ code }) => code === country)?.name ?? country;
  return (
    <details
      className={styles.where}
      aria-label="Where to watch"
      onToggle={({ currentTarget: { open } }) => {
        setIsOpen(open);
        // Counts only openings, as closing fires the same event. Both states are set in one event,
        // so the key goes from null straight to its new value.
        if (open) setOpening(opening + 1);
      }}
    >
      <summary>
        <MonitorPlay />
        <h3 className="heading">Where to watch</h3>
        <small>Streaming, rent &amp; buy</small>
        <ChevronDown className="icon-small" />
      </summary>
      {regions.data && regions.data.length > 0 && (
        <Select
          size="small"
          aria-label="Watch country"
          value={country}
          choices={regions.data.map(region => ({ value: region.code, text: region.name }))}
          onChange={setChosen}
        />
      )}
      {error ? (
        <Failure text={error} action="Retry watch providers" onRetry={reload} />
      ) : regions.data?.length === 0 ? (
        <p className="hint">No watch-provider countries are currently listed.</p>
      ) : providers.data ? (
        <Providers providers={providers.data} country={name ?? ''} />
      ) : (
        <p className="hint" role="status">
          Checking viewing options...
        </p>
      )}
      <p className="hint">
        {providers.data?.link && (
          <>
            <a
              href={providers.data.link}
              target="_blank"
              rel="noopener noreferrer"
              aria-label="See viewing options on TMDB"
            >
              All viewing options <ArrowUpRight className="icon-tiny" />
            </a>
            {' · '}
          </>
        )}
        {'Availability by '}
        <a href="https://www.justwatch.com/" target="_blank" rel="noopener noreferrer">
          JustWatch
        </a>
        {' via TMDB; it varies by country.'}
      </p>
    </details>
  );
}

/**
 * No groups means that no provider is listed in any category, since `groupProviders` leaves out
 * the empty ones.
 */
function Providers({ providers, country }: { readonly providers: WatchProviders; readonly country: string }) {
  const groups = groupProviders(providers);
  if (groups.length === 0) {
    return (
      <p className="hint">
        {`No viewing options listed for ${country}. This does not necessarily mean it is unavailable. Try another country or check the service directly.`}
      </p>
    );
  }
  return groups.map(group => (
    <section key={group.name} aria-label={group.name}>
      <h4>{group.name}</h4>
      <ul className={styles.providers}>
        {group.providers.map(provider => (
          <Provider key={provider.id} {...provider} />
        ))}
      </ul>
    </section>
  ));
}

function Provider({ name, logo }: WatchProvider) {
  // Set when the logo fails to load. The image is then removed and the name remains, so the
  // provider can still be recognized.
  const [isBroken, setIsBroken] = useState(false);
  return (
    <li>
      {logo && !isBroken && (
        <img src={getMediaUrl(logo)} alt="" loading="lazy" onError={() => setIsBroken(true)} />
      )}
      {name}
    </li>
  );
}
