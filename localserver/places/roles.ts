import { randomUUID } from 'node:crypto';
import { permissionMask } from '../../client/core/tables/permissions.ts';
import { Permission, type ServerRole } from '../../contract/places/roles.ts';
import type { StoredRole, StoredServer } from '../house.ts';

const {
  ViewChannels,
  CreateInvite,
  ChangeNickname,
  SendMessages,
  SendMessagesInThreads,
  CreatePublicThreads,
  EmbedLinks,
  AttachFiles,
  AddReactions,
  UseExternalEmojis,
  UseExternalStickers,
  ReadMessageHistory,
  SendVoiceMessages,
  CreatePolls,
  Connect,
  Speak,
  Video,
  UseSoundboard,
  UseExternalSounds,
  UseVoiceActivity,
  UseApplicationCommands,
  UseActivities,
  UseExternalApps,
  CreateEvents,
} = Permission;

/** The role that every member has, with what an ordinary member may do. */
export function defaultRole(): StoredRole {
  return {
    id: randomUUID(),
    name: 'Member',
    color: null,
    position: 0,
    isDefault: true,
    hoist: false,
    mentionable: false,
    permissions: permissionMask([
      ViewChannels,
      CreateInvite,
      ChangeNickname,
      SendMessages,
      SendMessagesInThreads,
      CreatePublicThreads,
      EmbedLinks,
      AttachFiles,
      AddReactions,
      UseExternalEmojis,
      UseExternalStickers,
      ReadMessageHistory,
      SendVoiceMessages,
      CreatePolls,
      Connect,
      Speak,
      Video,
      UseSoundboard,
      UseExternalSounds,
      UseVoiceActivity,
      UseApplicationCommands,
      UseActivities,
      UseExternalApps,
      CreateEvents,
    ]),
  };
}

export function publicRole({ members }: StoredServer, role: StoredRole): ServerRole {
  const holders = [...members.values()].filter(({ roleIds }) => role.isDefault || roleIds.has(role.id));
  return { ...role, memberCount: holders.length };
}
