import { type ReactNode, useState } from 'react';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { PageHead, PagesDialog } from '#ui/pages/PagesDialog.tsx';
import { type SettingsNavItem, searchPages } from './searchPages.ts';
import { SETTINGS_ICONS } from './settingsIcons.ts';
import styles from './settingsNav.module.css';

type SettingsNavProps<Page extends string> = {
  /** In the order of the list. */
  items: readonly SettingsNavItem<Page>[];
  active: Page;
  onSelect(page: NoInfer<Page>): void;
  /** Closes the dialog. */
  onBack(): void;
  title?: string;
  subtitle?: ReactNode;
  /** Shown below the list. */
  footer?: ReactNode;
  /** Phones start with the page, not with the list. */
  startOnPage?: boolean;
  /** Class of the dialog's outermost element. */
  className?: string;
  /** Shown at the end of the page's title bar on phones. */
  barEnd?: ReactNode;
  /** Stays visible below the page while it scrolls. */
  pageFoot?: ReactNode;
  /** The page: a `SettingsHero` and a `PageBody`. */
  children: ReactNode;
};

/** A settings dialog: a list of pages with a search field, and the open page beside it. */
export function SettingsNav<Page extends string>(props: SettingsNavProps<Page>) {
  const { items, active, onSelect, onBack, footer, startOnPage, children, ...rest } = props;
  const { title = 'Your settings', subtitle = 'Make yourself at home' } = props;
  const [words, setWords] = useState('');
  const groups = searchPages(items, words).map(({ name, items: found }) => ({
    name,
    pages: found.map(({ label, icon, ...item }) => {
      const Icon = SETTINGS_ICONS[icon];
      return { ...item, name: label, icon: <Icon /> };
    }),
  }));
  return (
    <PagesDialog
      {...rest}
      title={title}
      subtitle={subtitle}
      groups={groups}
      page={active}
      pageName={items.find(({ id }) => id === active)?.label ?? title}
      onPage={onSelect}
      onClose={onBack}
      startsAtPage={startOnPage}
      search={<SearchField label="Search settings" value={words} onChange={setWords} />}
      found={groups.length === 0 && <p className={styles.none}>No matches</p>}
      foot={footer}
    >
      {children}
    </PagesDialog>
  );
}

type SettingsHeroProps = {
  title: string;
  description: string;
  icon: keyof typeof SETTINGS_ICONS;
  className?: string;
  /** Controls after the icon. */
  children?: ReactNode;
};

/** The heading of a settings page. */
export function SettingsHero({ description, icon, ...rest }: SettingsHeroProps) {
  const Icon = SETTINGS_ICONS[icon];
  return <PageHead {...rest} hint={description} icon={<Icon />} />;
}
