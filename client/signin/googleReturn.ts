/** Returns an unguessable `state`. Only a redirect that contains it belongs to this sign-in. */
export function createGoogleState(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
}

/** Returns the code from the redirect address, or null if the redirect doesn't belong to this sign-in. */
export function getGoogleReturnCode(address: string, state: string): string | null {
  if (!URL.canParse(address)) return null;
  const { host, searchParams } = new URL(address);
  if (host !== 'google' || searchParams.get('state') !== state) return null;
  return searchParams.get('code') || null;
}
