/*
 * Loads the photos and notes of a den and sends the user's changes to them. All actions share one
 * `useAction`, so its busy state and outcome apply to the whole panel. Changes aren't applied to
 * the loaded data here: `change` sends a request and then reloads. A taken or uploaded photo is
 * first held in the panel, where it replaces the two photo buttons until it is pinned or
 * discarded.
 */
import { Camera, X } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { RoomMemories } from '#contract/places/rooms.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { NoteLine } from '#ui/notices/NoteLine.tsx';
import { Guestbook, SignForm } from './Guestbook.tsx';
import styles from './memories.module.css';
import { addPhoto, loadMemories, memoriesApi } from './memoriesApi.ts';
import { NewPhoto } from './NewPhoto.tsx';
import { PinnedPhoto } from './PinnedPhoto.tsx';
import { preparePhoto } from './preparePhoto.ts';

type MemoriesPanelProps = {
  /** ID of the den's owner. */
  readonly roomId: string;
  /**
   * Compared with the author of each photo and note, because users may remove their own.
   */
  readonly userId: string;
  /** Increase this to reload the photos and notes. */
  readonly reloadKey: number;
  /** Takes a picture of the room as the user sees it. Null if that isn't possible. */
  readonly takePhoto: () => Promise<Blob | null>;
  /**
   * Called again when a reload brings new data, not only after the first load.
   */
  readonly onLoaded?: (memories: RoomMemories) => void;
  /** Takes a photo when the panel opens. */
  readonly snapOnOpen?: boolean;
  onClose(): void;
};

/** Shows the photos and the guestbook of a den, and lets people add to them. */
export function MemoriesPanel(props: MemoriesPanelProps) {
  const { roomId, userId, reloadKey, takePhoto, onLoaded, snapOnOpen, onClose } = props;
  const memories = useLoaded(roomId, {
    load: () => loadMemories(roomId),
    getErrorText: failure => getFailureText(failure, 'Could not load memories.'),
    version: reloadKey,
  });
  const { data } = memories;
  // Reads the latest `onLoaded` without making it a dependency of the effect. A parent that passes
  // a new function on every render would otherwise be notified each time.
  const notifyLoaded = useEffectEvent((loaded: RoomMemories) => onLoaded?.(loaded));
  useEffect(() => {
    if (data) notifyLoaded(data);
  }, [data]);
  const { busy, outcome, run } = useAction();
  // Returns the result of `run`, from which `SignForm` learns whether it may clear its field.
  const change = (send: () => Promise<unknown>) =>
    run({ errorText: 'Something went wrong.' }, async () => {
      // Reloads after a failure too, because the server may have made the change even if its
      // answer was lost. `finally` still passes the failure on to `run`, which reports it.
      await send().finally(memories.reload);
    });
  /** The photo that the user hasn't pinned yet. */
  const [newPhoto, setNewPhoto] = useState<Blob | null>(null);
  const panel = useRef<HTMLDivElement>(null);
  // The selector matches the close button, which is the only button in the header.
  useLayer(panel, { onClose, focusFirst: 'header button' });

  // Used for both the camera and uploads. The photo is produced inside `run`, so a failure there
  // is reported like any other, and the panel is busy in the meantime.
  const prepareNewPhoto = (errorText: string, photo: () => Promise<Blob | null>) =>
    run({ errorText, changed: 'photo' }, async () => {
      const image = await photo();
      // Null means that no picture could be made. Throwing turns that into a visible message
      // instead of a click without effect.
      if (!image) throw new Error(errorText);
      setNewPhoto(image);
    });
  const takeNewPhoto = () => prepareNewPhoto('Could not take a photo here.', takePhoto);
  // Lets the effect below use the current `takePhoto` while depending only on `snapOnOpen`.
  // `takeNewPhoto` is a new function on every render, so as a dependency it would take another
  // photo each time.
  const takeNewPhotoNow = useEffectEvent(takeNewPhoto);
  useEffect(() => {
    if (snapOnOpen) void takeNewPhotoNow();
  }, [snapOnOpen]);

  // Users may remove what they added, and moderators may remove everything. Until the data has
  // loaded, nobody counts as a moderator.
  const canRemove = (authorId: string) => authorId === userId || (data?.canModerate ?? false);
  return (
    <Glass
      ref={panel}
      className={styles.panel}
      role="complementary"
      aria-label="Memories and guestbook"
      data-side-panel=""
    >
      <header>
        <div>
          <h2 className="heading">Memories</h2>
          <p className={styles.intro}>Polaroids on the wall and notes from visitors.</p>
        </div>
        <IconButton label="Close memories" onClick={onClose}>
          <X />
        </IconButton>
      </header>
      <div className={styles.body}>
        {newPhoto ? (
          <NewPhoto
            image={newPhoto}
            busy={busy}
            onRetake={() => setNewPhoto(null)}
            onPin={caption =>
              change(async () => {
                // If this fails, the next line is skipped. The new photo then stays in place with
                // its caption, and the user can pin it again.
                await addPhoto(roomId, caption, newPhoto);
                // Runs before the reload, because `change` reloads only after this whole function
                // has settled.
                setNewPhoto(null);
              })
            }
          />
        ) : (
          <div className={styles.pair}>
            <Button kind="primary" onClick={takeNewPhoto}>
              <Camera /> Take photo
            </Button>
            <FileButton
              accept=".jpg,.jpeg,.png,.webp,image/jpeg,image/png,image/webp"
              disabled={busy}
              onPick={file => prepareNewPhoto('Could not read that image.', () => preparePhoto(file))}
            >
              🖼️ Upload photo
            </FileButton>
          </div>
        )}
        {outcome && <NoteLine {...outcome} />}
        <h3 className="heading">
          Photos on your boards <span>{data?.photos.length}</span>
        </h3>
        <p className="hint">New photos go to the first photo board with room, then the next one.</p>
        <Loaded
          from={{ ...memories, data: data?.photos }}
          loading={<p className="hint">Loading…</p>}
          empty={<EmptyHint emoji="🖼️" text="No photos yet. Frame a cosy moment and pin it to the wall." />}
        >
          {photos => (
            <div className={styles.wall}>
              {photos.map(photo => (
                <PinnedPhoto
                  key={String(photo.id)}
                  photo={photo}
                  mine={photo.authorId === userId}
                  busy={busy}
                  onCaption={text => change(() => memoriesApi.updateDenPhoto(roomId, photo.id, text))}
                  onRemove={
                    canRemove(photo.authorId)
                      ? () => change(() => memoriesApi.deleteDenPhoto(roomId, photo.id))
                      : undefined
                  }
                />
              ))}
            </div>
          )}
        </Loaded>
        <Guestbook
          notes={data?.notes}
          busy={busy}
          canRemove={canRemove}
          onRemove={id => change(() => memoriesApi.deleteMemory(roomId, id))}
        />
      </div>
      <SignForm busy={busy} onSign={text => change(() => memoriesApi.addMemory(roomId, { text }))} />
    </Glass>
  );
}
