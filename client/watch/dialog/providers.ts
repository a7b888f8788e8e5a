import type { WatchProviders, WatchRegion } from '#contract/library/watch.ts';

/**
 * Returns the country that is selected at first: the user's last choice, the country of the browser's
 * language, or the United States.
 */
export function chooseCountry(regions: readonly WatchRegion[], chosen: string, language: string): string {
  const listed = new Set(regions.map(({ code }) => code));
  const [, own = ''] = /-([a-z]{2})$/i.exec(language) ?? [];
  const country = [chosen, own.toUpperCase(), 'US'].find(code => listed.has(code));
  return country ?? regions[0]?.code ?? '';
}

const GROUPS = [
  ['Subscription', 'subscription'],
  ['Free', 'free'],
  ['With ads', 'ads'],
  ['Rent', 'rent'],
  ['Buy', 'buy'],
] as const satisfies readonly (readonly [string, keyof WatchProviders])[];

/** Groups providers by how people pay for a title. Leaves out empty groups. */
export const groupProviders = (providers: WatchProviders) =>
  GROUPS.map(([name, field]) => ({ name, providers: providers[field] })).filter(
    group => group.providers.length > 0,
  );
