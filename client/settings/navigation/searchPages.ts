import { finder } from '#rules/text/foldText.ts';
import type { SETTINGS_ICONS } from './settingsIcons.ts';

/** One page of a settings dialog. */
export type SettingsNavItem<Page extends string = string> = {
  readonly id: Page;
  readonly label: string;
  readonly icon: keyof typeof SETTINGS_ICONS;
  /** The heading that it stands under. */
  readonly group: string;
  readonly danger?: boolean;
  readonly className?: string;
};

type Group<Page extends string> = { readonly name: string; readonly items: readonly SettingsNavItem<Page>[] };

/** The pages whose label contains the words, under their headings. Without words, all of them. */
export function searchPages<Page extends string>(
  items: readonly SettingsNavItem<Page>[],
  words: string,
): readonly Group<Page>[] {
  const finds = finder(words);
  const groups = new Map<string, SettingsNavItem<Page>[]>();
  for (const item of items) {
    if (!finds(item.label)) continue;
    const group = groups.get(item.group);
    if (group) group.push(item);
    else groups.set(item.group, [item]);
  }
  return [...groups].map(([name, found]) => ({ name, items: found }));
}
