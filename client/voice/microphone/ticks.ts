/** A worker that sends a message at a fixed interval. */
globalThis.addEventListener('message', ({ data: ms }: MessageEvent<number>) => {
  setInterval(() => postMessage(null), ms);
});
