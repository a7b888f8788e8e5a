import type { WatchProviders, WatchRegion } from '#contract/library/watch.ts';

/** The country to begin with: the one that was chosen, the one of the browser's language, or the United States. */
export function chooseCountry(regions: readonly WatchRegion[], chosen: string, language: string): string {
  const listed = new Set(regions.map(({ code }) => code));
  const [, own = ''] = /-([a-z]{2})$/i.exec(language) ?? [];
  const wanted = [chosen, own.toUpperCase(), 'US'].find(code => listed.has(code));
  return wanted ?? regions[0]?.code ?? '';
}

const GROUPS = [
  ['Subscription', 'subscription'],
  ['Free', 'free'],
  ['With ads', 'ads'],
  ['Rent', 'rent'],
  ['Buy', 'buy'],
] as const satisfies readonly (readonly [string, keyof WatchProviders])[];

/** Where it can be seen, by what it costs. What nobody offers is left out. */
export const providerGroups = (providers: WatchProviders) =>
  GROUPS.map(([name, field]) => ({ name, providers: providers[field] })).filter(
    group => group.providers.length > 0,
  );
