import { ArrowLeft, ChevronRight, X } from 'lucide-react';
import { type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { Button } from '../controls/Button.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { joinClasses } from '../joinClasses.ts';
import { Overlay } from '../layers/Overlay.tsx';
import { useLayer } from '../layers/useLayer.ts';
import { RowItem } from '../rows/RowItem.tsx';
import { SectionLabel } from '../rows/SectionLabel.tsx';
import { Orbit } from './Orbit.tsx';
import './pages.css';

export type PageGroup<Page extends string> = {
  readonly name?: string;
  readonly pages: readonly {
    readonly id: Page;
    readonly name: string;
    readonly icon: ReactNode;
    /** Shown at the end of the row, such as a count. */
    readonly end?: ReactNode;
    readonly danger?: boolean;
    readonly className?: string;
  }[];
};

type PagesDialogProps<Page extends string> = {
  title: string;
  subtitle?: ReactNode;
  groups: readonly PageGroup<Page>[];
  page: Page;
  /** Title of the page on phones. */
  pageName: string;
  /** Shown after `pageName`. */
  barEnd?: ReactNode;
  onPage(page: NoInfer<Page>): void;
  onClose(): void;
  /** Phones start with the list of pages. Set this to start with the page itself. */
  startsAtPage?: boolean;
  /** Shown between the title and the list, such as a search field. */
  search?: ReactNode;
  /** Replaces the list, such as search results. */
  found?: ReactNode;
  /** Shown below the list, such as actions or a version number. */
  foot?: ReactNode;
  className?: string;
  /** Stays visible below the page while it scrolls. */
  pageFoot?: ReactNode;
  /** A `PageHead` and a `PageBody`. */
  children: ReactNode;
};

/**
 * A dialog as large as the window, with a list of pages at the side. Phones show either the list or a page with a back
 * button. Open while it is rendered.
 */
export function PagesDialog<Page extends string>(props: PagesDialogProps<Page>) {
  const {
    title,
    subtitle,
    groups,
    page,
    pageName,
    barEnd,
    onPage,
    onClose,
    startsAtPage,
    search,
    found,
    foot,
    className,
    pageFoot,
    children,
  } = props;
  const titleId = useId();
  const panel = useRef<HTMLDivElement>(null);
  useLayer(panel, { onClose, focusFirst: '[aria-current]' });

  // Phones show a page as soon as it is chosen, even if it was chosen outside the list.
  const [seen, setSeen] = useState({ page, atPage: Boolean(startsAtPage) });
  if (seen.page !== page) setSeen({ page, atPage: true });

  useEffect(() => {
    panel.current
      ?.querySelector(`nav [data-page="${page}"]`)
      ?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [page]);

  // On phones, the control that the user pressed is now hidden and has lost the focus.
  const { atPage } = seen;
  useEffect(() => {
    if (panel.current?.contains(document.activeElement) && document.activeElement?.checkVisibility()) return;
    panel.current?.querySelector<HTMLElement>(atPage ? '.tolist button' : '[aria-current]')?.focus();
  }, [atPage]);

  const choose = (next: Page) => {
    setSeen({ page: next, atPage: true });
    onPage(next);
  };
  return (
    <Overlay>
      <div
        ref={panel}
        className={joinClasses('pages', seen.atPage && 'at-page', className)}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        tabIndex={-1}
      >
        <div className="backdrop" aria-hidden="true" />
        <nav className="sheet" aria-label={title}>
          <header>
            <Button kind="quiet" size="small" className="back" onClick={onClose}>
              <ArrowLeft className="icon-small" />
              Back
            </Button>
            <IconButton label="Close settings" className="close" onClick={onClose}>
              <X />
            </IconButton>
            <h2 className="heading" id={titleId}>
              {title}
            </h2>
            {subtitle && <small>{subtitle}</small>}
          </header>
          {search}
          <div className="items scroll">
            {found ||
              groups.map(({ name, pages }) => (
                <div key={name ?? pages[0]?.id}>
                  {name && <SectionLabel>{name}</SectionLabel>}
                  {pages.map(({ id, name: text, icon, end, danger, className: own }) => (
                    <RowItem
                      key={id}
                      data-page={id}
                      className={own}
                      danger={danger}
                      icon={icon}
                      end={
                        <>
                          {end}
                          <ChevronRight className="icon-small leads" />
                        </>
                      }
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
        <div className="sheet main page">
          <header className="tolist">
            <IconButton
              data-back
              label="Back to settings list"
              onClick={() => setSeen({ page, atPage: false })}
            >
              <ArrowLeft />
            </IconButton>
            <b className="heading grow truncate" aria-hidden="true">
              {pageName}
            </b>
            {barEnd}
          </header>
          {/* The key makes each new page start at the top. */}
          <div key={page} className="turned scroll">
            {children}
          </div>
          {pageFoot}
        </div>
      </div>
    </Overlay>
  );
}

type PageHeadProps = {
  title: ReactNode;
  hint?: ReactNode;
  /** Icon of the page, shown large at the side. */
  icon?: ReactNode;
  className?: string;
  /** Controls after the icon. */
  children?: ReactNode;
};

export const PageHead = ({ title, hint, icon, className, children }: PageHeadProps) => (
  <header className={joinClasses('pagehead', className)}>
    <div className="grow">
      <h1 className="heading">{title}</h1>
      {hint && <p>{hint}</p>}
    </div>
    {icon && <Orbit>{icon}</Orbit>}
    {children}
  </header>
);

/** The sections of a page, each with an `h3`. */
export const PageBody = ({ children }: { children: ReactNode }) => <div className="pagebody">{children}</div>;
