import type { LucideIcon } from 'lucide-react';
import { groupBy } from '#rules/groupBy.ts';
import { createTextFilter } from '#rules/text/foldText.ts';

export type SettingsNavItem<Page extends string = string> = {
  readonly id: Page;
  readonly label: string;
  readonly Icon: LucideIcon;
  /** Heading that the page is listed under. */
  readonly group: string;
  readonly danger?: boolean;
  readonly className?: string;
};

type Group<Page extends string> = { readonly name: string; readonly items: readonly SettingsNavItem<Page>[] };

/** Returns the pages whose label contains the text, grouped by heading. An empty text finds all pages. */
export function searchPages<Page extends string>(
  items: readonly SettingsNavItem<Page>[],
  words: string,
): readonly Group<Page>[] {
  const finds = createTextFilter(words);
  const found = items.filter(({ label }) => finds(label));
  return [...groupBy(found, ({ group }) => group)].map(([name, items]) => ({ name, items }));
}
