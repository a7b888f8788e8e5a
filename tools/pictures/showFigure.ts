import { Vector2, type WebGLRenderer } from 'three';

/** Returns what a renderer has just drawn. The renderer needs `preserveDrawingBuffer`. */
export function getPicture(renderer: WebGLRenderer): HTMLImageElement {
  const { x: width, y: height } = renderer.getSize(new Vector2());
  const picture = new Image(width, height);
  picture.src = renderer.domElement.toDataURL();
  return picture;
}

/** Adds pictures to the page, side by side above a label. */
export function showFigure(label: string, ...pictures: readonly HTMLImageElement[]): void {
  const figure = document.createElement('figure');
  const caption = document.createElement('figcaption');
  caption.append(label);
  // Long labels wrap instead of widening the figure.
  caption.style.width = `${pictures.reduce((width, picture) => width + picture.width, 0)}px`;
  figure.append(...pictures, caption);
  document.body.append(figure);
}
