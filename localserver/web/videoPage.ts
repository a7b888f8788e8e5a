import { createHash } from 'node:crypto';
import type { ServerResponse } from 'node:http';

const PLAYER = 'https://www.youtube-nocookie.com';

/** Reads `#v=<video id>&t=<seconds>`, which the client adds to the address. */
const script = `
const asked = new URLSearchParams(location.hash.slice(1));
const video = asked.get('v') ?? '';
if (/^[\\w-]{11}$/.test(video)) {
  const player = document.createElement('iframe');
  player.src = '${PLAYER}/embed/' + video + '?autoplay=1&start=' + (Number.parseInt(asked.get('t') ?? '', 10) || 0);
  player.allow = 'autoplay; encrypted-media; picture-in-picture; fullscreen';
  player.referrerPolicy = 'strict-origin-when-cross-origin';
  player.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0';
  document.body.append(player);
}`;

const policy = [
  "default-src 'none'",
  `script-src 'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  `frame-src ${PLAYER}`,
].join('; ');

/**
 * Serves the page that plays a linked video. Clients embed it instead of the player itself: the player needs to know which
 * site it is on, and an app that was loaded from a file isn't on any.
 */
export function serveVideoPage(response: ServerResponse) {
  response.setHeader('Content-Security-Policy', policy);
  response.setHeader('Referrer-Policy', 'strict-origin-when-cross-origin');
  response.setHeader('Content-Type', 'text/html; charset=utf-8');
  response.end(`<!doctype html><title>Video</title><body><script>${script}</script>`);
}
