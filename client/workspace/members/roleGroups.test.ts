/*
 * Checks grouping, sorting and the exclusion of bots and offline members in one scenario, with
 * names used as ids to keep the expected lists readable.
 */
import { expect, test } from 'vitest';
import type { ServerRole } from '#contract/places/roles.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { groupOnlineByRole } from './roleGroups.ts';

const role = (name: string, position: number, hoist = true) =>
  ({ id: name, name, position, hoist, color: null }) as ServerRole;
const member = (displayName: string, roles: readonly ServerRole[] = [], isBot = false) =>
  ({ id: displayName, displayName, roles, isBot }) as ServerMember;

test('lists each person online once, under their highest role that is shown separately', () => {
  const keepers = role('Keepers', 2);
  const owls = role('Owls', 1);
  // Has the highest position but isn't shown separately. Kofi therefore falls to Owls, and Ines,
  // who has no other role, to Online.
  const players = role('Players', 3, false);
  const members = [
    member('Theo', [keepers, owls]),
    member('Kofi', [players, owls]),
    member('Ines', [players]),
    member('Ada'),
    member('Maya', [keepers]),
    member('Luca', [owls]),
    member('Deals', [keepers], true),
  ];
  // Without Luca, Owls holds only Kofi. Deals stays online, so only the bot check can exclude it.
  const online = new Set(members.map(({ id }) => id).filter(id => id !== 'Luca'));
  const groups = groupOnlineByRole(members, online);
  expect(groups.map(group => [group.label, ...group.members.map(({ id }) => id)])).toEqual([
    ['Keepers', 'Maya', 'Theo'],
    ['Owls', 'Kofi'],
    ['Online', 'Ada', 'Ines'],
  ]);
});
