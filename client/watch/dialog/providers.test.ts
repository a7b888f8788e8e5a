/*
 * Checks the order in which `chooseCountry` tries its candidates, down to an empty list.
 */
import { expect, test } from 'vitest';
import { chooseCountry } from './providers.ts';

test.each([
  ['GB', 'DE GB US', '', 'en-GB'],
  ['US', 'DE GB US', '', 'en'],
  ['DE', 'DE GB', '', 'pt-BR'],
  ['BR', 'DE BR US', '', 'pt-br'],
  ['DE', 'DE BR US', 'DE', 'pt-BR'],
  ['BR', 'BR US', 'DE', 'pt-BR'],
  ['', '', 'DE', 'pt-BR'],
])(
  'chooses %s from "%s" if the user has chosen "%s" and the browser language is %s',
  (country, codes, chosen, language) => {
    // Splitting an empty string gives one empty code, which is dropped here to make an empty list.
    const regions = codes.split(' ').flatMap(code => (code ? [{ code, name: code }] : []));
    expect(chooseCountry(regions, chosen, language)).toBe(country);
  },
);
