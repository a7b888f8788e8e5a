/*
 * Lays out the character editor around one store: a header and a footer with the actions, the
 * pages of settings, and the stage with the 3D preview. The header and footer read the store's
 * state and call its actions, while the pages get the store, the picture queue and the stage's
 * functions through a context. The saved character and the stage load separately, and a single
 * retry button restarts both.
 */
import { Dices, Redo2, RotateCcw, Undo2 } from 'lucide-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import { randomizeAppearance } from '#rules/appearance/randomize.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { StableFocus } from '#ui/layers/focus/StableFocus.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { EditorContext } from './editing/editorContext.ts';
import { createEditorStore, type EditorStore, isDirty } from './editing/editorStore.ts';
import { createPictureQueue } from './editing/pictureQueue.ts';
import styles from './editor.module.css';
import { EditorPages } from './pages/EditorPages.tsx';
import pages from './pages/pages.module.css';
import { PhotoDialog } from './stage/PhotoDialog.tsx';
import { StageColumn } from './stage/StageColumn.tsx';
import { useStage } from './stage/useStage.ts';

/** The settings page where users edit their own 3D character. */
export default function CharacterPanel() {
  // React calls `createEditorStore` for the first render only, so the store and its undo history
  // last as long as the panel.
  const [store] = useState(createEditorStore);
  // The address of the photo on show. An empty string means that the dialog is closed.
  const [photo, setPhoto] = useState('');
  const host = useRef<HTMLDivElement>(null);
  const stage = useStage(host, store);
  const { preview, showPose, playEmote } = stage;
  // Stays null until there is a preview, and a new preview gets a new queue, so pictures aren't
  // requested from a replaced one.
  const pictures = useMemo(() => preview && createPictureQueue(preview), [preview]);
  // Selects a boolean, which stays the same while the history grows with each edit.
  const isLoaded = store.useEditorState(state => state.history !== null);
  const loadError = store.useEditorState(state => state.loadError);
  // Passes on what `open` returns, which React treats as the cleanup of the effect.
  useEffect(() => store.open(), [store]);

  // Shown in one place at a time: next to the load error if there is one, and otherwise handed to
  // the stage column.
  const retry = (
    <Button
      onClick={() => {
        void store.load();
        stage.reopen();
      }}
    >
      Retry loading
    </Button>
  );
  // Falsy without an error. Once a character is loaded, it is handed to the pages as a notice, so
  // the settings stay usable. Before that, it takes the place of the loading message.
  const trouble = loadError && (
    <div className={styles.trouble}>
      <OutcomeLine isError text={loadError} />
      {retry}
    </div>
  );
  // The stage column is rendered even before the character has loaded, so `useStage` gets its host
  // element independently of the saved settings.
  return (
    <EditorContext value={{ store, pictures, showPose, playEmote }}>
      <StableFocus>
        <div className={styles.editor}>
          <Head store={store} />
          {isLoaded ? (
            <EditorPages notice={trouble} />
          ) : (
            <div className={pages.page}>
              {trouble}
              {!loadError && <p role="status">Loading your saved character...</p>}
            </div>
          )}
          <StageColumn
            host={host}
            stage={stage}
            store={store}
            retry={!loadError && retry}
            onPhoto={setPhoto}
          />
          <Foot store={store} hasStage={preview !== null} />
        </div>
      </StableFocus>
      {photo && <PhotoDialog url={photo} onClose={() => setPhoto('')} onNotice={store.notify} />}
    </EditorContext>
  );
}

function Head({ store }: { store: EditorStore }) {
  // The history is null until the character has loaded, which disables all three buttons. They are
  // also disabled during a save, so these edits can't overlap with it.
  const { history, isSaving } = store.useEditorState();
  return (
    <header className={styles.head}>
      <div className="grow">
        <small>Your room identity</small>
        <h1 className="heading">3D Character</h1>
        <p>Dress up the 3D you that walks around rooms.</p>
      </div>
      <IconButton label="Undo" disabled={!history?.past.length || isSaving} onClick={store.undo}>
        <Undo2 />
      </IconButton>
      <IconButton label="Redo" disabled={!history?.future.length || isSaving} onClick={store.redo}>
        <Redo2 />
      </IconButton>
      <Button
        kind="warm"
        className={styles.surprise}
        aria-label="Surprise me"
        disabled={!history || isSaving}
        onClick={() => history && store.change(randomizeAppearance(history.appearance))}
      >
        <Dices />
        <span>Surprise me</span>
      </Button>
    </header>
  );
}

/**
 * Shows the state of the draft next to the actions on it. A notice takes precedence over the line
 * about unsaved changes, and also removes the `data-unsaved` mark. That mark is undefined and not
 * false when unset, because React would write false out as text and the attribute would still be
 * present. Resetting is an edit like any other and goes through `change`. Saving needs the preview
 * as well as a change.
 */
function Foot({ store, hasStage }: { store: EditorStore; hasStage: boolean }) {
  const state = store.useEditorState();
  const { history, isSaving, notice, saveError } = state;
  // Needs the whole state, which is why this component subscribes without a selector.
  const isChanged = isDirty(state);
  return (
    <footer className={styles.foot}>
      <p className="grow" role="status" data-unsaved={(isChanged && !notice) || undefined}>
        {notice || (isChanged ? 'Unsaved changes' : 'All changes saved')}
      </p>
      <Button
        kind="quiet"
        aria-label="Reset to default"
        disabled={!history || isSaving}
        onClick={() => store.change(DEFAULT_APPEARANCE)}
      >
        <RotateCcw />
        <span className={styles.long}>Reset to default</span>
      </Button>
      <Button aria-label="Discard changes" disabled={!isChanged || isSaving} onClick={store.discard}>
        <span>
          Discard<span className={styles.long}> changes</span>
        </span>
      </Button>
      <Button
        kind="primary"
        aria-label="Save character"
        disabled={!hasStage || !isChanged}
        busy={isSaving && 'Saving...'}
        onClick={store.save}
      >
        <span>
          Save<span className={styles.long}> character</span>
        </span>
      </Button>
      {saveError && <OutcomeLine isError text={saveError} />}
    </footer>
  );
}
