/*
 * Tells addresses from search words and builds the option list of the find box.
 */
import type { AdminServerSummary, AdminUserSummary } from '#contract/installation/adminRecords.ts';

const IPV4 = /^(\d{1,3}\.){3}\d{1,3}(\/\d{1,2})?$/;
/**
 * A colon is required, so the word `cafe` is not an address.
 */
const IPV6 = /^[\da-f]*:[\da-f:]+$/i;

export const isAddress = (query: string): boolean => IPV4.test(query) || IPV6.test(query);

export type Found = {
  readonly users: readonly AdminUserSummary[];
  readonly servers: readonly AdminServerSummary[];
};

export type FindOption =
  | { readonly kind: 'address'; readonly ip: string }
  | { readonly kind: 'account'; readonly user: AdminUserSummary }
  | { readonly kind: 'server'; readonly server: AdminServerSummary };

const MAX_USERS = 5;
const MAX_SERVERS = 4;

/**
 * Accounts come before servers, at most nine options together. Undefined results give an empty
 * list.
 */
export function findOptions(query: string, found: Found | undefined): readonly FindOption[] {
  if (isAddress(query)) return [{ kind: 'address', ip: query }];
  if (!found) return [];
  return [
    ...found.users.slice(0, MAX_USERS).map(user => ({ kind: 'account', user }) as const),
    ...found.servers.slice(0, MAX_SERVERS).map(server => ({ kind: 'server', server }) as const),
  ];
}
