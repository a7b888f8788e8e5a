/*
 * Turns a flat list of settings pages into a searchable dialog. The typed words are the only state
 * here: each render filters and groups the items again, then gives the dialog names and ready-made
 * icons. The title of the open page comes from the unfiltered list, so a search that hides that
 * page doesn't change its title.
 */
import { type ComponentProps, useState } from 'react';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { PagesDialog } from '#ui/pages/PagesDialog.tsx';
import { type SettingsNavItem, searchPages } from './searchPages.ts';
import styles from './settingsNav.module.css';

type SettingsNavProps<Page extends string> = Omit<
  ComponentProps<typeof PagesDialog<Page>>,
  'groups' | 'pageName' | 'search' | 'found'
> & {
  readonly items: readonly SettingsNavItem<Page>[];
};

/** A settings dialog: a list of pages with a search field, and the open page beside it. */
export function SettingsNav<Page extends string>({ items, ...dialog }: SettingsNavProps<Page>) {
  // Starts empty, which finds all pages.
  const [words, setWords] = useState('');
  const groups = searchPages(items, words).map(({ name, items: found }) => ({
    name,
    pages: found.map(({ label, Icon, ...item }) => ({ ...item, name: label, icon: <Icon /> })),
  }));
  return (
    <PagesDialog
      {...dialog}
      groups={groups}
      pageName={items.find(({ id }) => id === dialog.page)?.label ?? dialog.title}
      search={<SearchField label="Search settings" value={words} onChange={setWords} />}
      found={groups.length === 0 && <p className={styles.none}>No matches</p>}
    />
  );
}
