/** Fields that accept dropped text. */
const TEXT_FIELD =
  'textarea, input:not([type=checkbox], [type=radio], [type=range], [type=date], [type=time], [type=datetime-local])';

/**
 * Refuses everything that is dropped where the page can't use it. Browsers would replace the app with a dropped file.
 * Firefox would also open links and addresses from other windows.
 */
export function refuseStrayDrops(): void {
  const page = document.documentElement;
  const endDrag = () => page.removeAttribute('data-drag');
  const refuse = (event: DragEvent) => {
    page.setAttribute('data-drag', '');
    // Some drags end without an event. But browsers send no `mousemove` during a drag, so the next
    // one shows that it is over.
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
