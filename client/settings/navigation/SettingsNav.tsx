import { type ReactNode, useState } from 'react';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { PageHead, PagesDialog } from '#ui/pages/PagesDialog.tsx';
import { type SettingsNavItem, searchPages } from './searchPages.ts';
import { SETTINGS_ICONS } from './settingsIcons.ts';
import styles from './settingsNav.module.css';

type SettingsNavProps<Page extends string> = {
  /** In the order in which they are listed. */
  items: readonly SettingsNavItem<Page>[];
  active: Page;
  onSelect(page: NoInfer<Page>): void;
  /** Closes the dialog. */
  onBack(): void;
  title?: string;
  subtitle?: ReactNode;
  /** Below the list. */
  footer?: ReactNode;
  /** Phones begin with the page, not with the list. */
  startOnPage?: boolean;
  /** Marks the dialog's outermost element. */
  className?: string;
  /** Ends the bar that heads the page on phones. */
  barEnd?: ReactNode;
  /** Stays below the page while that scrolls. */
  pageFoot?: ReactNode;
  /** The page itself: a `SettingsHero` and a `PageBody`. */
  children: ReactNode;
};

/** A settings dialog: its pages, which can be searched, beside the one that is open. */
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
  /** Controls after the picture. */
  children?: ReactNode;
};

/** What begins every page of the settings. */
export function SettingsHero({ description, icon, ...rest }: SettingsHeroProps) {
  const Icon = SETTINGS_ICONS[icon];
  return <PageHead {...rest} hint={description} icon={<Icon />} />;
}
