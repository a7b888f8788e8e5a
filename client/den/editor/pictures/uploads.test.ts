// @vitest-environment happy-dom
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { validateDen } from '#rules/den/validateDen.ts';
import type { LocalServer } from '../../../../localserver/server.ts';
import { deleteItem } from '../editing/itemEdits.ts';

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkM+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);
/**
 * Only the name varies between tests. The dimensions come from the stubbed `Image`, not from these
 * bytes.
 */
const picture = (name = 'lake.png') => new File([PNG], name);

let server: LocalServer;
/**
 * Set in `beforeAll` by a dynamic import. A static import would run before the page is opened.
 */
let uploads: typeof import('./uploads.ts');
let createDenEditor: typeof import('../editing/editorStore.ts').createDenEditor;

/** Size of every picture that the page loads. Zero means a damaged file. */
let size = { naturalWidth: 1, naturalHeight: 1 };

beforeAll(async () => {
  server = await openPageOf('maya');
  uploads = await import('./uploads.ts');
  ({ createDenEditor } = await import('../editing/editorStore.ts'));
  // A normal function, because an arrow function cannot be called with `new`. The object it
  // returns takes the place of the new instance, so the upload code reads `naturalWidth` and
  // `decode` from it. It copies `size` when called, so a test has to set `size` before it starts
  // an upload.
  vi.stubGlobal('Image', function picture() {
    const isDamaged = size.naturalWidth === 0;
    const failure = new DOMException('The source image cannot be decoded.', 'EncodingError');
    return { ...size, decode: () => (isDamaged ? Promise.reject(failure) : Promise.resolve()) };
  });
});
beforeEach(() => {
  // Undoes the sizes set by the table of failures, so that later tests get a readable picture
  // again.
  size = { naturalWidth: 1, naturalHeight: 1 };
});
afterAll(() => closePage(server));

/**
 * Creates an editor with a single piece, which is therefore at index 0. The returned `now`, `item`
 * and `den` are functions, as they must read the state anew after each edit.
 */
function edit(item: Omit<DenItem, 'x' | 'z' | 'rot'>) {
  const emit = vi.fn<(den: DenLayout) => void>();
  const editor = createDenEditor({ ...defaultDen(), items: [{ x: 0, z: -5.8, rot: 0, ...item }] }, emit);
  const now = () => editor.useDenEditorState.getState();
  return { editor, emit, now, item: () => now().history.den.items[0], den: () => now().history.den };
}

test('saves the URL of an uploaded picture, and resets its crop', async () => {
  const { editor, item, den, now } = edit({
    type: 'poster',
    imageCrop: { fit: 'cover', zoom: 2, x: 0, y: 0 },
  });
  // Not awaited yet, so that the next line can see the state during the upload. The capital
  // letters check that the file extension is matched in any case.
  const uploaded = uploads.uploadFrameImage(editor, picture('LAKE.PNG'), 0);
  expect([now().isUploading, editor.isDirty()]).toEqual([true, true]);
  await uploaded;
  expect(now()).toMatchObject({ isUploading: false, uploadError: '' });
  expect(item()).toMatchObject({ imageUrl: expect.stringContaining('/api/uploads/'), imageCrop: null });
  expect(validateDen(den())).toEqual([]);
});

// The limit itself is allowed: 8000 × 8000 is exactly 64 million pixels and passes with no error,
// while 8001 × 8000 is 64,008,000 and fails. The GIF is refused by its name before its size is
// read, and width 0 makes decoding fail.
test.each([
  ['Choose a JPEG, PNG or WebP image up to 100 MB.', 'lake.gif', 1],
  ['Image dimensions are too large (maximum 64 megapixels).', 'lake.png', 8001],
  ['Could not read that image.', 'lake.png', 0],
  ['', 'lake.png', 8000],
])('shows "%s" for %s with a width of %d pixels', async (text, name, naturalWidth) => {
  size = { naturalWidth, naturalHeight: 8000 };
  const { editor, now } = edit({ type: 'wallArt' });
  await uploads.uploadFrameImage(editor, picture(name), 0);
  expect(now().uploadError).toBe(text);
});

test('adds as many photos as the board has room for', async () => {
  // Ten photos leave room for two. The third of the five files meets a full board and raises the
  // error, while the two before it stay pinned.
  const pins = Array.from({ length: 10 }, () => ({ imageUrl: `/api/uploads/${'a'.repeat(32)}.jpg` }));
  const { editor, item, now } = edit({ type: 'photoBoard', pins });
  await uploads.uploadBoardPhotos(
    editor,
    Array.from({ length: 5 }, () => picture()),
    0,
  );
  expect(item()?.pins).toHaveLength(12);
  expect(now().uploadError).toBe('A board holds up to 12 photos.');
});

test('ignores an upload if its piece was deleted, its card was replaced or the editor was closed', async () => {
  const { editor, now } = edit({ type: 'wallArt' });
  // The piece is deleted while this upload is still running. The late result must neither bring it
  // back nor show an error.
  const late = uploads.uploadFrameImage(editor, picture(), 0);
  editor.apply(den => deleteItem(den, 0));
  await late;
  expect(now()).toMatchObject({ uploadError: '', history: { den: { items: [] } } });

  const shelf = edit({ type: 'displayShelf', slots: [{ prop: 'card', label: 'Holo' }, { prop: 'medal' }] });
  const upload = (slotIndex: number) =>
    uploads.uploadCardPicture(shelf.editor, picture(), { index: 0, slotIndex });
  // Slot 1 holds a medal, not a card, so the picture is dropped and no change is emitted.
  await upload(1);
  expect(shelf.emit).not.toHaveBeenCalled();
  await upload(0);
  expect(shelf.item()?.slots?.[0]).toMatchObject({ label: 'Holo', imageUrl: expect.any(String) });

  // Ends the editor before the upload finishes. The one call of `emit` counted below is from the
  // earlier upload to slot 0.
  const end = shelf.editor.start();
  const afterwards = upload(0);
  end();
  await afterwards;
  expect(shelf.emit).toHaveBeenCalledOnce();
});
