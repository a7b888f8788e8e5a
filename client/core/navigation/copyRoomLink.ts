import { denEndpoints } from '#contract/places/dens.ts';
import { WEB_APP_ORIGIN } from '../platform/origins.ts';
import { makeApi } from '../requests/makeApi.ts';

const { denInviteLink } = makeApi({ denInviteLink: denEndpoints.denInviteLink });

/** Copies a link that makes friends of whoever follows it, and leads them to the user's own den. Can fail. */
export async function copyRoomLink(): Promise<void> {
  const { token } = await denInviteLink();
  await navigator.clipboard.writeText(`${WEB_APP_ORIGIN}/?room=${encodeURIComponent(token)}`);
}
