/*
 * Works out which columns the window has and in what order.
 */
import type { SettingsRecord } from '#core/settings/settingsRecord.ts';

export type Panel = 'rail' | 'channels' | 'members' | 'main';

/** Returns the window's columns from left to right. */
export function getPanelOrder({
  channelsSide,
  membersSide,
  showMembers,
}: Pick<SettingsRecord, 'channelsSide' | 'membersSide' | 'showMembers'>): readonly Panel[] {
  const channels = (side: string) => (channelsSide === side ? (['channels'] as const) : []);
  const members = (side: string) => (showMembers && membersSide === side ? (['members'] as const) : []);
  // A helper gives an empty list for the wrong side or a hidden panel. Channels stay outside
  // members: with both on the right, the result is rail, main, members, channels.
  return ['rail', ...channels('left'), ...members('left'), 'main', ...members('right'), ...channels('right')];
}
