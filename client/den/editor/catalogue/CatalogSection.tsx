/*
 * Renders the catalogue: a search field, the tabs and a panel with the pieces or tools of the open
 * tab. The tab, the search words and the active tool live in the editor's store, so this code only
 * reads them and calls the store's functions. Words in the search field take precedence over the
 * tab and fill the panel with matches from all groups. Pressing a piece switches the placing tool,
 * which the plan then uses.
 */
import { memo } from 'react';
import type { DenItemType } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { useDenEditor } from '../editing/editorContext.ts';
import { isBusy } from '../editing/editorStore.ts';
import { CATALOG_TABS, type CatalogTabId, getItemTypes, searchCatalog } from './catalogTabs.ts';
import styles from './catalogue.module.css';
import { getPieceSymbol } from './pieceSymbols.tsx';
import { RoomsTab } from './rooms/RoomsTab.tsx';
import { StyleTab } from './style/StyleTab.tsx';

/**
 * Built once, as neither the order nor the content depends on state. The third entry is undefined
 * for tabs whose label says enough.
 */
const TABS = CATALOG_TABS.map(
  ({ id, emoji, label, name }) =>
    [
      id,
      <span key={id} className={styles.tab} data-tip={label}>
        <i aria-hidden="true">{emoji}</i>
        {label}
      </span>,
      name,
    ] as const,
);

/**
 * Lists all furniture, and the tools for walls, windows and colours. Shown beside the room, or inside the editor's panel.
 */
export function CatalogSection({ isDrawer }: { isDrawer: boolean }) {
  const editor = useDenEditor();
  const tab = editor.useDenEditorState(state => state.tab);
  const search = editor.useDenEditorState(state => state.search);
  const isInert = editor.useDenEditorState(isBusy);
  // Spaces alone don't count as a search. During a search no tab is marked as open, but the store
  // still holds one, and its panel returns when the field is cleared.
  const isSearching = search.trim() !== '';
  return (
    <section
      className={joinClasses(
        styles.catalogue,
        isDrawer ? joinClasses('sheet', styles.drawer) : styles.inside,
      )}
      aria-label="Item catalogue"
      inert={isInert}
      // Focusable, so that keys still reach the editor after a press beside the buttons.
      tabIndex={-1}
    >
      {isDrawer && <h2 className="heading">Catalogue</h2>}
      <SearchField
        label="Search items"
        placeholder="Search furniture, decor…"
        className={styles.search}
        value={search}
        onChange={editor.searchFor}
      />
      <div className={styles.shop}>
        <Tabs<CatalogTabId>
          label="Catalogue"
          variant={styles.tabs}
          vertical={isDrawer}
          value={isSearching ? undefined : tab}
          onChange={editor.openTab}
          tabs={TABS}
        />
        <div
          // Each tab starts scrolled to the top.
          key={isSearching ? 'search' : tab}
          className={joinClasses(styles.panel, isDrawer && 'scroll')}
          role="tabpanel"
          aria-label={isSearching ? 'Search results' : undefined}
        >
          {isSearching ? <Found words={search} /> : <CatalogTabPanel tab={tab} />}
        </div>
      </div>
    </section>
  );
}

/**
 * The words match a piece's label, group or type, so "seating" lists that whole group.
 */
function Found({ words }: { words: string }) {
  const found = searchCatalog(words);
  return found.length > 0 ? (
    <Pieces types={found} />
  ) : (
    <p className="empty">Nothing matches “{words.trim()}”.</p>
  );
}

/**
 * The two tabs with tools have no furniture groups, so they must be handled before the lookup,
 * which would render nothing for them. The furniture tab, for example, yields four sections, from
 * Seating to Living.
 */
function CatalogTabPanel({ tab }: { tab: CatalogTabId }) {
  if (tab === 'walls') return <RoomsTab />;
  if (tab === 'style') return <StyleTab />;
  return CATALOG_TABS.find(({ id }) => id === tab)?.groups.map(group => (
    <section key={group} className={styles.group} aria-label={group}>
      <h3 className="heading">{group}</h3>
      <Pieces types={getItemTypes(group)} />
    </section>
  ));
}

const Pieces = ({ types }: { types: readonly DenItemType[] }) => (
  <div className={styles.pieces}>
    {types.map(type => (
      <Piece key={type} type={type} />
    ))}
  </div>
);

/** A piece in the catalogue. A press starts or stops placing it on the plan. */
const Piece = memo(function Piece({ type }: { type: DenItemType }) {
  const { useDenEditorState, togglePlacing } = useDenEditor();
  // Selects a boolean instead of the whole tool: when another piece is picked up, the value
  // changes for just the old and the new piece. Together with `memo`, this spares the long list
  // from rendering on every change.
  const isActive = useDenEditorState(({ tool }) => tool?.kind === 'place' && tool.type === type);
  const { label, color } = DEN_CATALOG[type];
  return (
    <button
      type="button"
      className={styles.piece}
      style={{ '--c': color }}
      aria-pressed={isActive}
      onClick={() => togglePlacing(type)}
    >
      <i aria-hidden="true">{getPieceSymbol(type)}</i>
      <b>{label}</b>
    </button>
  );
});
