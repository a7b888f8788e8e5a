import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { DeleteAllAlert } from './alerts/DeleteAllAlert.tsx';
import { LeaveAlert } from './alerts/LeaveAlert.tsx';
import { SizeNote } from './alerts/SizeNote.tsx';
import { CatalogSection } from './catalogue/CatalogSection.tsx';
import { DenEditorContext } from './editing/editorContext.ts';
import { EditorFocus } from './editing/editorFocus.tsx';
import { handleEditorKey } from './editing/editorKeys.ts';
import { createDenEditor, isBusy } from './editing/editorStore.ts';
import styles from './editor.module.css';
import { Inspector } from './inspectors/Inspector.tsx';
import { Footer } from './panel/Footer.tsx';
import { Guide, useGuide } from './panel/Guide.tsx';
import { Header } from './panel/Header.tsx';
import { Outline } from './panel/Outline.tsx';
import { FloorPlan } from './plan/FloorPlan.tsx';
import { EditError } from './rows/EditError.tsx';

type DenEditorProps = {
  /** The owner's edited copy of the den. Every change replaces it with a new object. */
  readonly data: DenLayout;
  onChange(den: DenLayout): void;
  /** Checks and saves the copy. If that fails, the reason comes back as `error`. */
  onSave(): void;
  /** Drops the copy and closes the editor. */
  onCancel(): void;
  readonly saving: boolean;
  readonly error: string;
};

/** What the owner is asked to confirm: losing unsaved changes, or deleting every piece in the room. */
type Question =
  { readonly about: 'leaving'; proceed?(): void; stay?(): void } | { readonly about: 'everything' };

/** Windows that are wide enough to show the catalogue beside the room. */
const WIDE = '(min-width: 1100px)';

/**
 * The editor for the user's own den. Render it next to the element that shows the room: it lays out their parent, with
 * the catalogue to the left of the room and the plan and inspectors to the right. Asks before unsaved changes are
 * lost, and also handles the event `den:leave-request`. Its alerts appear below the header marked with
 * `data-room-header`, if there is one.
 */
export function DenEditor(props: DenEditorProps) {
  const { data, onSave, onCancel, saving, error } = props;
  const latest = useRef(props);
  const [editor] = useState(() => createDenEditor(data, den => latest.current.onChange(den)));
  useEffect(() => editor.start(), [editor]);
  useEffect(() => warnBeforeUnload(editor.isDirty), [editor]);
  useLayoutEffect(() => {
    latest.current = props;
    editor.receive(data);
    editor.setSaving(saving);
  });

  const isWide = useMediaQuery(WIDE);
  const isInert = editor.useDenEditorState(isBusy);
  const notice = editor.useDenEditorState(state => (state.selection?.kind === 'item' ? '' : state.notice));
  const guide = useGuide();
  const frame = useRef<HTMLDivElement>(null);

  const [question, setQuestion] = useState<Question | null>(null);
  const close = () => setQuestion(null);
  useEffect(
    () =>
      subscribeWindowEvent('den:leave-request', event => {
        if (!editor.isDirty()) return;
        event.preventDefault();
        setQuestion({ about: 'leaving', ...event.detail });
      }),
    [editor],
  );
  return (
    <DenEditorContext value={editor}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: key presses from the elements inside arrive here */}
      <div ref={frame} className={styles.editor} onKeyDown={event => handleEditorKey(editor, event)}>
        {isWide && <CatalogSection isDrawer />}
        <section className={`sheet ${styles.panel}`} aria-label="Decorate your den" tabIndex={-1}>
          <Header isGuideShown={guide.isShown} onGuide={guide.toggle} />
          <div className={`scroll ${styles.body}`} inert={isInert}>
            {notice && (
              <div className={styles.notice}>
                <EditError text={notice} />
              </div>
            )}
            <FloorPlan />
            {guide.isShown && <Guide isAskedFor={guide.isAskedFor} onDone={guide.toggle} />}
            <Inspector />
            {!isWide && <CatalogSection isDrawer={false} />}
            <Outline isOpen={isWide} onDeleteAll={() => setQuestion({ about: 'everything' })} />
          </div>
          <Footer
            error={error}
            onCancel={() => (editor.isDirty() ? setQuestion({ about: 'leaving' }) : onCancel())}
            onSave={onSave}
          />
        </section>
      </div>
      <EditorFocus frame={frame} />
      {!question && <SizeNote />}
      {question?.about === 'everything' && <DeleteAllAlert onClose={close} />}
      {question?.about === 'leaving' && (
        <LeaveAlert
          onStay={() => {
            close();
            question.stay?.();
          }}
          onDiscard={() => {
            close();
            onCancel();
            question.proceed?.();
          }}
          onSave={() => {
            close();
            question.stay?.();
            onSave();
          }}
        />
      )}
    </DenEditorContext>
  );
}
