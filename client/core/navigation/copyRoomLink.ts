import { denEndpoints } from '#contract/places/dens.ts';
import { WEB_APP_ORIGIN } from '../platform/origins.ts';
import { makeApi } from '../requests/makeApi.ts';

const { denInviteLink } = makeApi({ denInviteLink: denEndpoints.denInviteLink });

/** Copies a link to the user's own den. Everyone who opens it becomes the user's friend. Rejects if copying fails. */
export async function copyRoomLink(): Promise<void> {
  const link = denInviteLink().then(({ token }) => `${WEB_APP_ORIGIN}/?room=${encodeURIComponent(token)}`);
  if ('ClipboardItem' in globalThis) {
    // Safari lets a page write to the clipboard only during the press itself, so the clipboard waits for the link.
    const text = link.then(address => new Blob([address], { type: 'text/plain' }));
    await navigator.clipboard.write([new ClipboardItem({ 'text/plain': text })]);
  } else {
    await navigator.clipboard.writeText(await link);
  }
}
