/** A worker that says when so many milliseconds have passed, again and again. */
globalThis.addEventListener('message', ({ data: ms }: MessageEvent<number>) => {
  setInterval(() => postMessage(null), ms);
});
