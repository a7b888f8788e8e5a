import type { DenItem, ItemSlot } from '#contract/places/denLayout.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { itemSlots } from '#rules/den/furniture/itemFields.ts';
import { MAX_PINS } from '#rules/den/pictures.ts';
import type { DenEditor } from '../editing/editorStore.ts';
import { uploadWallImage } from './uploadWallImage.ts';

const NOT_UPLOADED = 'Could not upload this image.';

async function runUpload(editor: DenEditor, errorText: string, work: () => Promise<void>): Promise<void> {
  editor.startUpload();
  try {
    await work();
  } catch (failure) {
    editor.failUpload(getFailureText(failure, errorText));
  } finally {
    editor.endUpload();
  }
}

/** Uploads a picture for wall art or a poster. Drops it if the piece was deleted during the upload. */
export const uploadFrameImage = (editor: DenEditor, file: File, index: number): Promise<void> =>
  runUpload(editor, NOT_UPLOADED, async () => {
    const imageUrl = await uploadWallImage(file);
    editor.applyToLatestItem(index, item =>
      DEN_CATALOG[item.type].content === 'picture' ? { ...item, imageUrl, imageCrop: null } : null,
    );
  });

/** Returns the piece with one slot replaced. Null empties the slot. */
export const withSlot = (item: DenItem, slotIndex: number, slot: ItemSlot | null): DenItem => ({
  ...item,
  slots: itemSlots(item).with(slotIndex, slot),
});

/** Uploads a picture for a card. Drops it if the card was replaced during the upload. */
export const uploadCardPicture = (
  editor: DenEditor,
  file: File,
  { index, slotIndex }: { readonly index: number; readonly slotIndex: number },
): Promise<void> =>
  runUpload(editor, 'Could not upload this picture.', async () => {
    const imageUrl = await uploadWallImage(file);
    editor.applyToLatestItem(index, item => {
      const slot = itemSlots(item)[slotIndex];
      return slot?.prop === 'card' ? withSlot(item, slotIndex, { ...slot, imageUrl, imageCrop: null }) : null;
    });
  });

/** Uploads photos and pins them to a board one by one, until it is full. If one fails, the photos before it stay. */
export const uploadBoardPhotos = (editor: DenEditor, files: readonly File[], index: number): Promise<void> =>
  runUpload(editor, NOT_UPLOADED, async () => {
    for (const file of files) {
      const board = editor.useDenEditorState.getState().history.den.items[index];
      if ((board?.pins?.length ?? 0) >= MAX_PINS) throw new Error(`A board holds up to ${MAX_PINS} photos.`);
      const imageUrl = await uploadWallImage(file);
      const isPinned = editor.applyToLatestItem(index, ({ type, pins, ...item }) =>
        type === 'photoBoard' && (pins?.length ?? 0) < MAX_PINS
          ? { ...item, type, pins: [...(pins ?? []), { imageUrl }] }
          : null,
      );
      if (!isPinned) return;
    }
  });
