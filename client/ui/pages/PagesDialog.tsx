import { ChevronLeft } from 'lucide-react';
import { type ReactNode, useId, useRef, useState } from 'react';
import { classes } from '../classes.ts';
import { Button } from '../controls/Button.tsx';
import { Overlay } from '../layers/Overlay.tsx';
import { useLayer } from '../layers/useLayer.ts';
import { RowItem } from '../rows/RowItem.tsx';
import { SectionLabel } from '../rows/SectionLabel.tsx';
import './pages.css';

export interface PageGroup<Page extends string> {
  readonly name?: string;
  readonly pages: readonly {
    readonly id: Page;
    readonly name: string;
    readonly icon: ReactNode;
    /** What stands at the row's end, such as a count. */
    readonly end?: ReactNode;
  }[];
}

interface PagesDialogProps<Page extends string> {
  title: string;
  subtitle?: ReactNode;
  groups: readonly PageGroup<Page>[];
  page: Page;
  onPage(page: NoInfer<Page>): void;
  onClose(): void;
  /** Phones begin with the list, unless it was opened for this very page. */
  startsAtPage?: boolean;
  /** Between the title and the list: a search field. */
  search?: ReactNode;
  /** Takes the list's place, such as what was found. */
  found?: ReactNode;
  /** Below the list: rows for actions, a version. */
  foot?: ReactNode;
  /** The page takes all the width there is. */
  wide?: boolean;
  /** The page itself: a `PageHead` and a `PageBody`. */
  children: ReactNode;
}

/**
 * A dialog as large as the window, with a list of pages at its side. On phones the list comes first and leads to the page,
 * whose button leads back. Mounted means open.
 */
export function PagesDialog<Page extends string>(props: PagesDialogProps<Page>) {
  const {
    title,
    subtitle,
    groups,
    page,
    onPage,
    onClose,
    startsAtPage,
    search,
    found,
    foot,
    wide,
    children,
  } = props;
  const titleId = useId();
  const panel = useRef<HTMLDivElement>(null);
  useLayer(panel, { onClose, focusFirst: '[aria-current]' });

  // Wherever a new page was chosen, phones go to it.
  const [seen, setSeen] = useState({ page, atPage: Boolean(startsAtPage) });
  if (seen.page !== page) setSeen({ page, atPage: true });

  const choose = (next: Page) => {
    setSeen({ page: next, atPage: true });
    onPage(next);
  };
  return (
    <Overlay>
      <div
        ref={panel}
        className={classes('pages', wide && 'wide', seen.atPage && 'at-page')}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        tabIndex={-1}
      >
        <div className="backdrop" aria-hidden="true" />
        <nav className="sheet" aria-label={title}>
          <header>
            <Button kind="quiet" size="sm" onClick={onClose}>
              <ChevronLeft className="s" />
              Back
            </Button>
            <h2 className="h" id={titleId}>
              {title}
            </h2>
            {subtitle && <small>{subtitle}</small>}
          </header>
          {search}
          <div className="items scroll">
            {found ??
              groups.map(({ name, pages }) => (
                <div key={name ?? pages[0]?.id}>
                  {name && <SectionLabel>{name}</SectionLabel>}
                  {pages.map(({ id, name: text, icon, end }) => (
                    <RowItem
                      key={id}
                      icon={icon}
                      end={end}
                      aria-current={id === page ? 'page' : undefined}
                      onClick={() => choose(id)}
                    >
                      {text}
                    </RowItem>
                  ))}
                </div>
              ))}
          </div>
          {foot && <footer>{foot}</footer>}
        </nav>
        {/* A new page begins at its top. */}
        <div key={page} className="sheet main page scroll">
          <Button kind="quiet" size="sm" className="tolist" onClick={() => setSeen({ page, atPage: false })}>
            <ChevronLeft className="s" />
            {title}
          </Button>
          {children}
        </div>
      </div>
    </Overlay>
  );
}

interface PageHeadProps {
  title: ReactNode;
  hint?: ReactNode;
  /** The page's own icon, drawn large at the side. */
  icon?: ReactNode;
}

/** What a page is about, in its own light. */
export const PageHead = ({ title, hint, icon }: PageHeadProps) => (
  <header className="pagehead">
    <div className="grow">
      <h1 className="h">{title}</h1>
      {hint && <p>{hint}</p>}
    </div>
    {icon && (
      <span className="orbit" aria-hidden="true">
        <i />
        <i />
        {icon}
      </span>
    )}
  </header>
);

/** The sections of a page, each with an `h3`. */
export const PageBody = ({ children }: { children: ReactNode }) => <div className="pagebody">{children}</div>;
