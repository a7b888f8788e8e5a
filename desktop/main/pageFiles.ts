import { readFile } from 'node:fs/promises';
import { join, normalize } from 'node:path';
import { getFileType } from '#rules/fileTypes.ts';
import { securityHeaders } from '#rules/pageSecurity.ts';

export const PAGE_SCHEME = 'quorvel-app';
export const PAGE_ORIGIN = `${PAGE_SCHEME}://page`;

/** Serves the files of the installed client to the window. */
export async function pageFile(dir: string, server: string, address: string): Promise<Response> {
  try {
    const { pathname } = new URL(address);
    // A path normalized from its root can't leave the folder.
    const path = normalize(decodeURIComponent(pathname === '/' ? '/index.html' : pathname));
    const headers = { ...securityHeaders(server), 'Content-Type': getFileType(path) };
    return new Response(new Uint8Array(await readFile(join(dir, path))), { headers });
  } catch {
    return new Response(null, { status: 404 });
  }
}
