/*
 * Checks the content of hub events against a table of models before it is used. `validateEvent`
 * first lets an absent content through, unchanged, for the few events where that has a meaning.
 * Everything else goes to `validateContent` together with the table, which returns the cleaned
 * content or null. The table combines models shared with the contract, such as those for messages,
 * polls and people, with the small shapes below that recur in it.
 */
import { MESSAGE, POLL, REACTIONS } from '#contract/chat/messages.ts';
import type { ChatHubEvents } from '#contract/chatHub.ts';
import { mapOf, optional, TEXTS } from '#contract/model.ts';
import { PERSON } from '#contract/people/session.ts';
import { type EventModels, validateContent } from './eventSubscriber.ts';

/**
 * Without `as const`, 'text' would widen to `string`, and the type of the model would no longer
 * tell which rule applies to the field.
 */
const inChannel = { channelId: 'text', userIds: TEXTS } as const;
/**
 * The counterpart of the channel messages in the table, which add `channelId` to the same model.
 * The key after the spread would win over one of the same name in `MESSAGE`.
 */
const inConversation = { ...MESSAGE, conversationId: 'text' } as const;
const member = { userId: 'text', connectionId: 'text' } as const;
/**
 * Null is a valid stream id, but another wrong value is not turned into null: `screenStreamId: 4`
 * rejects the whole event.
 */
const kinds = { userId: 'text', cameraStreamId: 'text or null', screenStreamId: 'text or null' } as const;
/**
 * Used through `optional`, so a damaged track does not cost the event: a current track with the
 * title 4 becomes null, and a missing queue becomes an empty list.
 */
const track = { title: 'text', requestedByName: 'name' } as const;
/**
 * The empty model names no fields of the payload, but a payload must be there: null rejects the
 * signal.
 */
const signal = { fromConnectionId: 'text', fromUserId: 'text', payload: {} } as const;

/** Events whose content is stored as it is and shown on a screen. Invalid content would crash the screen. */
const MODELS: EventModels<ChatHubEvents> = {
  PresenceChanged: TEXTS,
  AwayChanged: TEXTS,
  DndChanged: TEXTS,
  PhoneChanged: TEXTS,
  DenPresenceState: TEXTS,
  DenPresenceChanged: { userId: 'text' },
  ActivityChanged: mapOf('text'),
  SpotifyActivityChanged: mapOf({ title: 'text' }),
  ActivitySharingChanged: { serverIds: TEXTS },
  FriendRequestReceived: { userName: 'name', displayName: 'name' },
  DenEntryChanged: { visitorName: 'name' },
  LoungePresenceState: [inChannel],
  LoungePresenceChanged: inChannel,
  VoicePresenceState: [inChannel],
  VoicePresenceChanged: inChannel,
  ScreenShareState: [inChannel],
  ScreenShareChanged: inChannel,
  VoiceInviteReceived: { from: PERSON, serverId: 'text', channelId: 'text', channelName: 'name' },
  VoiceParticipants: { participants: [member] },
  VoicePeerJoined: member,
  VoiceStateChanged: member,
  VideoKindsChanged: kinds,
  VoiceSignal: signal,
  WatchersChanged: { channelId: 'text', watchers: optional(mapOf(TEXTS)) },
  IncomingCall: { conversationId: 'text', from: PERSON },
  ActiveCallChanged: { conversationId: 'text', other: PERSON },
  CallParticipants: { participants: [member] },
  CallPeerJoined: member,
  CallStateChanged: member,
  CallVideoKindsChanged: kinds,
  CallSignal: signal,
  MusicError: { channelId: 'text', message: 'text' },
  MusicStateChanged: { channelId: 'text', current: optional(track), queue: optional([track]) },
  SoundboardPlayed: { url: 'text' },
  MessageReceived: { ...MESSAGE, channelId: 'text' },
  MessageEdited: { ...MESSAGE, channelId: 'text' },
  MessageRejected: { channelId: 'text', reason: 'text or empty' },
  ReactionsUpdated: { channelId: 'text', messageId: 'number', reactions: REACTIONS },
  PollUpdated: { channelId: 'text', messageId: 'number', poll: POLL },
  ReminderDue: { message: { channelId: 'text', content: 'text or empty' } },
  BotRoleMention: { channelId: 'text', roleName: 'name', source: 'text or empty', content: 'text or empty' },
  MessageReactionNotification: { reactorName: 'name' },
  ChannelTableEntryAdded: { channelName: 'name', serverName: 'name or null', authorName: 'name' },
  SuggestionAdded: { authorName: 'name' },
  UserTyping: { channelId: 'text', userId: 'text' },
  DirectMessageReceived: inConversation,
  DirectMessageEdited: inConversation,
  DirectReactionsUpdated: { conversationId: 'text', messageId: 'number', reactions: REACTIONS },
  DirectPollUpdated: { conversationId: 'text', messageId: 'number', poll: POLL },
  DirectMessageReactionNotification: { reactorName: 'name' },
  ConversationUpdated: { conversationId: 'text', backgroundUrl: 'text or null' },
  DirectBuzzReceived: { from: PERSON, conversationId: 'text' },
};

/** For these events, null is valid. It means that there is no activity or call. */
const MAY_BE_NULL: ReadonlySet<string> = new Set<keyof ChatHubEvents>([
  'ActivityChanged',
  'SpotifyActivityChanged',
  'ActiveCallChanged',
]);

/** Returns the event's validated content, or null if the event must be ignored. */
export const validateEvent = <Name extends keyof ChatHubEvents>(
  name: Name,
  sent: ChatHubEvents[Name],
): ChatHubEvents[Name] | null =>
  (sent[0] ?? null) === null && MAY_BE_NULL.has(name) ? sent : validateContent(MODELS, name, sent);
