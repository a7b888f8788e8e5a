import { createTextFilter } from '#rules/text/foldText.ts';
import type { SETTINGS_ICONS } from './settingsIcons.ts';

/** A page of a settings dialog. */
export type SettingsNavItem<Page extends string = string> = {
  readonly id: Page;
  readonly label: string;
  readonly icon: keyof typeof SETTINGS_ICONS;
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
  const groups = new Map<string, SettingsNavItem<Page>[]>();
  for (const item of items) {
    if (!finds(item.label)) continue;
    const group = groups.get(item.group);
    if (group) group.push(item);
    else groups.set(item.group, [item]);
  }
  return [...groups].map(([name, found]) => ({ name, items: found }));
}
