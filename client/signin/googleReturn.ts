/** Returns a random `state` that connects the browser's answer to this sign-in. Nobody can guess it. */
export function createGoogleState(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
}

/**
 * Returns the code in an address that the browser has sent back to the app, or null if it doesn't belong to this sign-in.
 */
export function getGoogleReturnCode(address: string, state: string): string | null {
  if (!URL.canParse(address)) return null;
  const { host, searchParams } = new URL(address);
  if (host !== 'google' || searchParams.get('state') !== state) return null;
  return searchParams.get('code') || null;
}
