import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import type { ClientInfo } from '../../web/http.ts';
import type { StoredBlock } from '../installation.ts';
import { logEvent } from './auditLog.ts';
import { doOverlap, parseRange, type Range } from './range.ts';

const WIDEST = 16;

/** Many installations are reached through this company's network. Blocking its addresses would block everyone. */
const CLOUDFLARE = [
  ...['173.245.48.0/20', '103.21.244.0/22', '103.22.200.0/22', '103.31.4.0/22', '141.101.64.0/18'],
  ...['108.162.192.0/18', '190.93.240.0/20', '188.114.96.0/20', '197.234.240.0/22', '198.41.128.0/17'],
  ...['162.158.0.0/15', '104.16.0.0/13', '104.24.0.0/14', '172.64.0.0/13', '131.0.72.0/22'],
  ...['2400:cb00::/32', '2606:4700::/32', '2803:f800::/32', '2405:b500::/32', '2405:8100::/32'],
  ...['2a06:98c0::/29', '2c0f:f248::/32'],
].map(parseRange);

/** Requests from the server's own machine can come from either address. */
const LOOPBACK = ['127.0.0.1', '::1'];

/** Rejects a block that would lock out the person who creates it, or too many others. */
export function checkBlock(range: Range, { ip }: ClientInfo) {
  if (range.bits < WIDEST) throw new Refusal(400, `A range wider than a /${WIDEST} can't be blocked.`);
  if ((LOOPBACK.includes(ip) ? LOOPBACK : [ip]).some(range.includes))
    throw new Refusal(400, "You can't block your own address.");
  if (CLOUDFLARE.some(one => doOverlap(one, range)))
    throw new Refusal(400, "Cloudflare's addresses can't be blocked.");
}

export const isInForce = ({ expiresAt }: StoredBlock) => !expiresAt || Date.parse(expiresAt) > Date.now();

/** Blocked clients keep trying, so one log entry a minute is enough. */
const LOG_EVERY_MS = 60_000;

/** True if this address is blocked. Also logs the request, at most once a minute. */
export function isBlocked(database: Database, client: ClientInfo): boolean {
  const block = [...database.installation.blocks.values()].find(
    one => one.range.includes(client.ip) && isInForce(one),
  );
  if (!block) return false;
  const now = Date.now();
  if (now - block.loggedAt >= LOG_EVERY_MS) {
    block.loggedAt = now;
    logEvent(database, 'ip.blocked_request', { client });
  }
  return true;
}
