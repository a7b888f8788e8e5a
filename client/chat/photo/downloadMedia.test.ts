// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { fileNameFromUrl } from './downloadMedia.ts';

test.each([
  ['https://pictures.example/a/my%20photo.png?size=large', 'my photo.png'],
  ['https://pictures.example/a/', ''],
  ['https://pictures.example/%E0%A4%A', ''],
])('%s is saved as "%s"', (url, name) => {
  expect(fileNameFromUrl(url)).toBe(name);
});
