/** Refuses files that nothing on the page takes: browsers would open them, some in place of the app. */
export function refuseStrayFiles(): void {
  const refuse = (event: DragEvent) => {
    const { dataTransfer, target, defaultPrevented } = event;
    if (defaultPrevented || !dataTransfer?.types.includes('Files')) return;
    // Some programs add a picture to the text that is dragged out of them.
    const isText = dataTransfer.types.includes('text/plain');
    if (isText && target instanceof Element && target.matches('input, textarea')) return;
    event.preventDefault();
    dataTransfer.dropEffect = 'none';
  };
  window.addEventListener('dragover', refuse);
  window.addEventListener('drop', refuse);
}
