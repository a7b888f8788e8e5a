/*
 * Shows the tab list of the character editor beside the one page that is open. The open page is
 * worked out on each render from the tab the user last chose and the pages that the edited family
 * has. Leaving a page unmounts it, so the wear slot, the emote menu and the wardrobe are held here
 * and passed down as props. The pages sit in a fieldset that is disabled while the store reports
 * that it is saving, whereas the tabs stay usable.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import type { EmoteId } from '#contract/loungeHub.ts';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { loadEmoteWheel, saveEmoteWheel } from '../../emoteWheel.ts';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import { useWardrobe } from '../wardrobe/useWardrobe.ts';
import { WardrobePage } from '../wardrobe/WardrobePage.tsx';
import { ColoursPage } from './ColoursPage.tsx';
import { EffectsPage } from './EffectsPage.tsx';
import { type EditorPage, getEditorPages } from './editorPages.ts';
import { FamilyPage } from './FamilyPage.tsx';
import { HoldPage } from './HoldPage.tsx';
import { MotionPage } from './MotionPage.tsx';
import { PetPage } from './PetPage.tsx';
import styles from './pages.module.css';
import { ShapePage } from './ShapePage.tsx';
import { StylePage } from './StylePage.tsx';
import { TagPage } from './TagPage.tsx';
import { WearPage, type WearSlot } from './WearPage.tsx';

/** The emotes that rooms offer on this device. Changes are saved immediately, and at least one emote stays. */
function useEmoteMenu() {
  // `loadEmoteWheel` is passed without being called, so React runs it for the initial state and
  // not on later renders.
  const [menu, setMenu] = useState(loadEmoteWheel);
  const toggle = (id: EmoteId) => {
    // A new emote goes to the end and a chosen one is taken out without moving the others. If the
    // menu holds one emote and that one is toggled, `next` is empty and neither the state nor the
    // saved menu changes. There is no upper limit here; `MotionPage` disables its chips for that.
    const next = menu.includes(id) ? menu.filter(other => other !== id) : [...menu, id];
    if (next.length === 0) return;
    setMenu(next);
    saveEmoteWheel(next);
  };
  return [menu, toggle] as const;
}

/** The list of pages and the open page. `notice` is shown above every page. */
export function EditorPages({ notice }: { notice: ReactNode }) {
  const { store } = useEditor();
  const { family } = useEditedAppearance();
  const isSaving = store.useEditorState(state => state.isSaving);
  const [chosen, choose] = useState<EditorPage>('style');
  const [slot, setSlot] = useState<WearSlot>('head');
  const [emoteMenu, toggleEmote] = useEmoteMenu();
  const wardrobe = useWardrobe();

  const panel = useRef<HTMLDivElement>(null);

  const pages = getEditorPages(family);
  // `chosen` is kept even when the family has no such page. If 'shape' is open and the family
  // changes from studio to classic, 'style' is shown, and 'shape' returns as soon as the family is
  // studio again.
  const page = pages.find(({ id }) => id === chosen)?.id ?? 'style';
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each page
  useLayoutEffect(() => {
    // The tab list is found as the element just before the panel, so nothing may be rendered
    // between the two.
    const rail = panel.current?.previousElementSibling;
    if (!panel.current || !rail) return;
    // Phones scroll the pages below the list, where the start of a new page could be out of view.
    if (panel.current.getBoundingClientRect().top < rail.getBoundingClientRect().bottom)
      panel.current.scrollIntoView({ block: 'start' });
    // The focused control was removed with its page.
    if (document.activeElement === document.body)
      rail.querySelector<HTMLElement>('[aria-selected="true"]')?.focus({ preventScroll: true });
  }, [page]);
  const content = () => {
    switch (page) {
      case 'style':
        // Choosing a family can lead straight to the page where it is dressed, which is why this
        // page gets a way to switch tabs.
        return <StylePage onDressing={() => choose('look')} />;
      case 'look':
        return <FamilyPage />;
      case 'shape':
        return <ShapePage />;
      case 'colours':
        return <ColoursPage />;
      case 'wear':
        return <WearPage slot={slot} onSlot={setSlot} />;
      case 'hold':
        return <HoldPage />;
      case 'motion':
        return <MotionPage emoteMenu={emoteMenu} onToggleEmote={toggleEmote} />;
      case 'effects':
        return <EffectsPage />;
      case 'tag':
        return <TagPage />;
      case 'pet':
        return <PetPage />;
      case 'wardrobe':
        return <WardrobePage wardrobe={wardrobe} />;
    }
  };
  return (
    <>
      <Tabs
        label="Character editor"
        className={styles.rail}
        value={page}
        onChange={choose}
        tabs={pages.map(({ id, label, icon: Icon }) => [
          id,
          <span key={id} className={styles.tab}>
            <Icon className="icon-large" />
            {label}
          </span>,
        ])}
      />
      <div
        ref={panel}
        // Don't show pictures of one character family as placeholders for another's.
        key={page === 'look' ? family : page}
        className={styles.page}
        role="tabpanel"
        aria-label={pages.find(({ id }) => id === page)?.label}
      >
        {notice}
        <fieldset className={styles.controls} disabled={isSaving}>
          {content()}
        </fieldset>
      </div>
    </>
  );
}
