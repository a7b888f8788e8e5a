import { Permission, type PermissionBits } from '#contract/places/roles.ts';
import { permissionMask } from './permissions.ts';

export const DEFAULT_MEMBER_PERMISSIONS: readonly number[] = [
  Permission.ViewChannels,
  Permission.CreateInvite,
  Permission.ChangeNickname,
  Permission.SendMessages,
  Permission.SendMessagesInThreads,
  Permission.CreatePublicThreads,
  Permission.EmbedLinks,
  Permission.AttachFiles,
  Permission.AddReactions,
  Permission.UseExternalEmojis,
  Permission.UseExternalStickers,
  Permission.ReadMessageHistory,
  Permission.SendVoiceMessages,
  Permission.CreatePolls,
  Permission.Connect,
  Permission.Speak,
  Permission.Video,
  Permission.UseSoundboard,
  Permission.UseExternalSounds,
  Permission.UseVoiceActivity,
  Permission.UseApplicationCommands,
  Permission.UseActivities,
  Permission.UseExternalApps,
  Permission.CreateEvents,
];

const MODERATOR_PERMISSIONS = [
  ...DEFAULT_MEMBER_PERMISSIONS,
  Permission.ManageChannels,
  Permission.ManageNicknames,
  Permission.KickMembers,
  Permission.BanMembers,
  Permission.TimeoutMembers,
  Permission.ManageMessages,
  Permission.ManageThreads,
  Permission.MentionEveryone,
  Permission.MuteMembers,
  Permission.DeafenMembers,
  Permission.MoveMembers,
  Permission.ViewAuditLog,
  Permission.PrioritySpeaker,
];

const EVERYTHING_BUT_ADMINISTRATOR = Object.values(Permission).filter(
  bit => bit !== Permission.Administrator,
);

type RoleTemplate = {
  readonly id: string;
  readonly name: string;
  readonly color: string;
  readonly desc: string;
  readonly permissions: PermissionBits;
};

export const ROLE_TEMPLATES: readonly RoleTemplate[] = [
  {
    id: 'member',
    name: 'Member',
    color: '#99aab5',
    desc: 'Standard access — chat, react, join voice.',
    permissions: permissionMask(DEFAULT_MEMBER_PERMISSIONS),
  },
  {
    id: 'moderator',
    name: 'Moderator',
    color: '#3ba55d',
    desc: 'Moderate chat and members, manage messages.',
    permissions: permissionMask(MODERATOR_PERMISSIONS),
  },
  {
    id: 'admin',
    name: 'Admin',
    color: '#5865f2',
    desc: 'Full access except deleting the server (owner only).',
    permissions: permissionMask(EVERYTHING_BUT_ADMINISTRATOR),
  },
  {
    id: 'custom',
    name: 'Custom',
    color: '#6d5cff',
    desc: 'Start from scratch with no permissions.',
    permissions: 0,
  },
];
