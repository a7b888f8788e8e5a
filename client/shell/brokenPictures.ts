/** Hides the browser's icon for a picture that could not be loaded, if the picture is only decoration, such as a banner. */
export function hideBrokenPictures(): void {
  const mark = ({ type, target }: Event) => {
    if (target instanceof HTMLImageElement) target.toggleAttribute('data-broken', type === 'error');
  };
  // Uses `capture`, because these events do not bubble.
  document.addEventListener('error', mark, true);
  document.addEventListener('load', mark, true);
}
