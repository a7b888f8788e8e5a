/** Hides the browser's sign for a picture that could not be loaded where the picture only decorates, such as a banner. */
export function hideBrokenPictures(): void {
  const mark = ({ type, target }: Event) => {
    if (target instanceof HTMLImageElement) target.toggleAttribute('data-broken', type === 'error');
  };
  // These events do not bubble.
  document.addEventListener('error', mark, true);
  document.addEventListener('load', mark, true);
}
