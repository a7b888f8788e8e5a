import type { ChatHubEvents } from '#contract/chatHub.ts';
import { type Like, type Model, soundPart } from '../soundPart.ts';

const ids = [''] as const;
const inChannel = { channelId: '', userIds: ids } as const;
const person = { id: '', displayName: '' } as const;
const member = { userId: '', connectionId: '' } as const;

/** The events whose content a store keeps as it is and a screen shows: what is odd there would take the screen down. */
const MODELS: { readonly [Name in keyof ChatHubEvents]?: Like<NonNullable<ChatHubEvents[Name][0]>> } = {
  PresenceChanged: ids,
  AwayChanged: ids,
  DndChanged: ids,
  PhoneChanged: ids,
  DenPresenceState: ids,
  DenPresenceChanged: { userId: '' },
  ActivityChanged: { '*': '' },
  SpotifyActivityChanged: { '*': { title: '', artist: '' } },
  ActivitySharingChanged: { serverIds: ids },
  LoungePresenceState: [inChannel],
  LoungePresenceChanged: inChannel,
  VoicePresenceState: [inChannel],
  VoicePresenceChanged: inChannel,
  ScreenShareState: [inChannel],
  ScreenShareChanged: inChannel,
  VoiceInviteReceived: { from: person, serverId: '', channelId: '', channelName: '' },
  VoiceParticipants: { participants: [member] },
  VoicePeerJoined: member,
  IncomingCall: { conversationId: '', from: person },
  ActiveCallChanged: { conversationId: '', other: person },
  CallParticipants: { participants: [member] },
  CallPeerJoined: member,
  MusicError: { channelId: '', message: '' },
  MessageRejected: { channelId: '', reason: '' },
  UserTyping: { channelId: '', userId: '' },
  DirectBuzzReceived: { from: person, conversationId: '' },
};

/** These tell by null that there is nothing. */
const MAY_BE_NULL: ReadonlySet<string> = new Set<keyof ChatHubEvents>([
  'ActivityChanged',
  'SpotifyActivityChanged',
  'ActiveCallChanged',
]);

/** What an event carries, for those who rely on its shape. Null for one that is to be passed over. */
export function soundEvent<Name extends keyof ChatHubEvents>(
  name: Name,
  sent: ChatHubEvents[Name],
): ChatHubEvents[Name] | null {
  const model: Model | undefined = MODELS[name];
  const [content = null, ...others]: readonly unknown[] = sent;
  if (model === undefined || (content === null && MAY_BE_NULL.has(name))) return sent;
  const sound = soundPart(content, model);
  if (sound !== undefined) return [sound, ...others] as unknown as ChatHubEvents[Name];
  console.warn(`The server sent an odd ${name}.`);
  return null;
}
