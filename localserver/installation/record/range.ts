import { BlockList, isIPv4, isIPv6 } from 'node:net';
import { Refusal } from '../../checks.ts';

/** A CIDR range, such as `203.0.113.0/24`, or a single address. */
export type Range = {
  readonly text: string;
  readonly first: string;
  /** Prefix length. */
  readonly bits: number;
  readonly includes: (ip: string) => boolean;
};

const getIpVersion = (ip: string) => (isIPv4(ip) ? 'ipv4' : isIPv6(ip) ? 'ipv6' : undefined);

export function parseRange(text: string): Range {
  const [, first = '', length] = /^([^/]+)(?:\/(\d{1,3}))?$/.exec(text) ?? [];
  const family = getIpVersion(first);
  const most = family === 'ipv4' ? 32 : 128;
  const bits = Number(length ?? most);
  if (!family || bits > most) throw new Refusal(400, "That isn't an IP address or range.");
  const list = new BlockList();
  list.addSubnet(first, bits, family);
  return { text, first, bits, includes: ip => getIpVersion(ip) === family && list.check(ip, family) };
}

export const doOverlap = (one: Range, other: Range) => one.includes(other.first) || other.includes(one.first);
