import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify<string, Buffer, number, Buffer>(scrypt);
const KEY_BYTES = 32;

/** Returns the salt and the derived key. The password can't be recovered from them. */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, KEY_BYTES);
  return `${salt.toString('hex')}:${key.toString('hex')}`;
}

/**
 * Also returns false if the password was changed during the check: the account's owner may have done
 * that to keep someone out.
 */
export async function passwordMatches(
  password: string,
  account: { readonly passwordHash: string },
): Promise<boolean> {
  const { passwordHash } = account;
  const [salt = '', key = ''] = passwordHash.split(':');
  const derived = await derive(password, Buffer.from(salt, 'hex'), KEY_BYTES);
  const expected = Buffer.from(key, 'hex');
  const isRight = expected.length === derived.length && timingSafeEqual(derived, expected);
  return isRight && account.passwordHash === passwordHash;
}
