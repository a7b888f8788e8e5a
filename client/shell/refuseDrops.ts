/** Where browsers put words that are dropped. */
const TEXT_FIELD =
  'textarea, input:not([type=checkbox], [type=radio], [type=range], [type=date], [type=time], [type=datetime-local])';

/**
 * Refuses what is dropped where nothing on the page takes it. Browsers would open files in place of the app, and Firefox
 * links and addresses from other windows, too.
 */
export function refuseStrayDrops(): void {
  const page = document.documentElement;
  const endDrag = () => page.removeAttribute('data-drag');
  const refuse = (event: DragEvent) => {
    page.setAttribute('data-drag', '');
    // Not every drag tells its end, but no mouse moves before it.
    window.addEventListener('mousemove', endDrag, { once: true });

    const { dataTransfer, target, defaultPrevented } = event;
    if (defaultPrevented || !dataTransfer) return;
    const { types } = dataTransfer;
    // Some programs add a picture to the text that is dragged out of them.
    const isText = types.includes('text/plain') || !types.includes('Files');
    if (isText && target instanceof Element && target.matches(TEXT_FIELD)) return;
    event.preventDefault();
    dataTransfer.dropEffect = 'none';
  };
  window.addEventListener('dragover', refuse);
  window.addEventListener('drop', refuse);
}
