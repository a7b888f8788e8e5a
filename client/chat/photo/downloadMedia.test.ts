// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { getDownloadName } from './downloadMedia.ts';

// An undecodable address such as `%E0%A4%A` makes `decodeURIComponent` throw, which counts as no
// name and gives `image`. Extensions are compared in lower case, so `Sunset.JPG` matches `.jpg`
// and gets no second one.
test.each([
  ['https://pictures.example/a/my%20photo.png?size=large', '', 'my photo.png'],
  ['https://pictures.example/a/', '', 'image'],
  ['https://pictures.example/%E0%A4%A', '', 'image'],
  ['/api/uploads/4f.jpg', ' Sunset.JPG ', 'Sunset.JPG'],
  ['/api/uploads/4f.jpg', 'Maya — avatar', 'Maya — avatar.jpg'],
  ['/api/uploads/4f.png', 'kitten.exe', 'kitten.exe.png'],
  ['/api/uploads/4f.bin', 'Sunset', 'Sunset'],
])('%s called "%s" is saved as "%s"', (url, name, saved) => {
  expect(getDownloadName(url, name)).toBe(saved);
});
