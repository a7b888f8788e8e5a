/*
 * Builds a page from the player script and a style sheet, both inline, and sends it with a policy
 * that admits them by hash. The texts, hashes and policy are computed once, when the module loads,
 * so each response only sets headers and joins strings.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';

const script = readFileSync(join(import.meta.dirname, 'tvPlayer.js'), 'utf8');

const style = `
html, body { height: 100%; margin: 0; overflow: hidden; background: #000 }
main { display: grid; place-items: center; height: 100%; background: linear-gradient(#2b2a6b, #d9694a 70%, #2a1836);
  color: #fff6ec; font: 700 64px system-ui, sans-serif }
p { position: fixed; inset: 0; display: grid; place-items: center; margin: 0; padding: 8%; background: #120e24d9;
  color: #fff6ec; font: 600 4vw/1.4 system-ui, sans-serif; text-align: center }`;

/**
 * The single quotes belong to the policy's syntax. Browsers hash the exact text between the tags,
 * including the line break that `style` starts with.
 */
const getSourceHash = (text: string) => `'sha256-${createHash('sha256').update(text).digest('base64')}'`;

const policy = [
  "default-src 'none'",
  `script-src ${getSourceHash(script)} https://www.youtube.com`,
  `style-src ${getSourceHash(style)}`,
  'frame-src https://www.youtube-nocookie.com',
].join('; ');

/** Serves the page that plays videos on the TV of a 3D room. Every client embeds it, wherever it was loaded from. */
export function serveTvPlayer(response: ServerResponse) {
  response.setHeader('Content-Security-Policy', policy);
  response.setHeader('Referrer-Policy', 'strict-origin-when-cross-origin');
  response.setHeader('Content-Type', 'text/html; charset=utf-8');
  // Nothing may be added between the tags and the inserted texts, not even a space, or the hashes
  // no longer match and the browser blocks them.
  response.end(
    `<!doctype html><title>Room TV</title><style>${style}</style><body><script>${script}</script>`,
  );
}
