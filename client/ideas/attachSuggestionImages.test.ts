/*
 * Tests how chosen images are uploaded, refused and counted, with the upload request replaced by a
 * mock that returns the file's name as its address. The `attach` helper collects what the
 * callbacks receive, so that each test can compare plain arrays.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { api } from '#core/requests/api.ts';
import { attachSuggestionImages } from './attachSuggestionImages.ts';

const upload = vi
  .spyOn(api, 'uploadSuggestionImage')
  .mockImplementation(async file => ({ url: file.name, name: file.name, type: file.type, size: file.size }));
// Clears the recorded calls but keeps the default implementation for the next test.
afterEach(() => upload.mockClear());

async function attach(files: readonly File[], attached = 0) {
  const paths: string[] = [];
  const refused: string[] = [];
  const end = attachSuggestionImages(files, {
    attached,
    onAttached: path => paths.push(path),
    onRefused: text => refused.push(text),
  });
  // `catch` turns a rejection into text, so a test can check the failure together with the images
  // attached before it. `failure` is undefined after a success.
  return { paths, refused, failure: await end.catch(String) };
}
/**
 * The files have no MIME type, so they have to be recognised by their extension.
 */
const file = (name: string, size = 1) => new File([new Uint8Array(size)], name);

test('attaches as many images as fit, and reports that there are too many', async () => {
  const six = ['a.jpg', 'b.JPEG', 'c.png', 'd.webp', 'e.png', 'f.png'].map(name => file(name));
  const full = 'You can add up to 4 images.';
  expect(await attach(six)).toMatchObject({ paths: ['a.jpg', 'b.JPEG', 'c.png', 'd.webp'], refused: [full] });
  // With three images attached there is room for 4 - 3 = 1, so only the first file is uploaded.
  expect(await attach(six, 3)).toMatchObject({ paths: ['a.jpg'], refused: [full] });
});

test('attaches the valid images, and reports the others by name', async () => {
  const limit = 10 * 1024 * 1024;
  // Exactly 10 MB is still accepted; one byte more is refused.
  const { paths, refused } = await attach([
    file('wave.gif'),
    file('huge.png', limit + 1),
    file('b.png', limit),
  ]);
  expect(paths).toEqual(['b.png']);
  expect(refused).toEqual([
    'wave.gif: choose a JPEG, PNG or WebP image up to 10 MB.',
    'huge.png: choose a JPEG, PNG or WebP image up to 10 MB.',
  ]);
});

test('a failed upload stops the rest and keeps the images that are already attached', async () => {
  upload.mockResolvedValueOnce({ url: 'a.png', name: '', type: '', size: 1 });
  upload.mockRejectedValueOnce(new Error('The disk is full.'));
  // The third file would succeed with the default mock, so its absence from `paths` shows that the
  // loop has stopped.
  expect(await attach(['a.png', 'b.png', 'c.png'].map(name => file(name)))).toEqual({
    paths: ['a.png'],
    refused: [],
    failure: 'Error: The disk is full.',
  });
});
