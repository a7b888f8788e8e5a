/** Ties the browser's answer to this sign-in: nobody can guess it. */
export function createGoogleState(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(32));
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
}

/** The code in an address that the browser sent back to the app; null when it does not belong to this sign-in. */
export function getGoogleReturnCode(address: string, state: string): string | null {
  if (!URL.canParse(address)) return null;
  const { host, searchParams } = new URL(address);
  if (host !== 'google' || searchParams.get('state') !== state) return null;
  return searchParams.get('code') || null;
}
