/*
 * Checks what a hub event carries before handlers see it. The event's name selects a model, and
 * `validContent` compares the first argument with it, puts the validated value in its place and
 * leaves the other arguments alone. An event without a model passes unchecked. For a few events
 * null is a real value, so that case is decided before the model is consulted: `[null]` for
 * `ActiveCallChanged` is returned as it is, while for `IncomingCall` it goes on to the model. A
 * result is the whole argument list, so callers can tell a null content from a rejected event.
 */
import type { ChatHubEvents } from '#contract/chatHub.ts';
import { TEXTS } from '#contract/like.ts';
import { PERSON } from '#contract/people/session.ts';
import { MESSAGE, POLL, REACTIONS } from '#contract/talk/messages.ts';
import { type EventModels, validContent } from './hearEvents.ts';

/**
 * The lounge, voice and screen share events share this shape: those ending in `State` carry a list
 * of it, those ending in `Changed` a single one. `as const` keeps the literal types here and
 * below, which would otherwise widen to `string` before `MODELS` is type-checked.
 */
const inChannel = { channelId: '', userIds: TEXTS } as const;
/**
 * Direct messages extend the common message model with their conversation, as the channel messages
 * in `MODELS` do with `channelId`.
 */
const inConversation = { ...MESSAGE, conversationId: '' } as const;
/**
 * Serves voice channels and calls alike, for single members and for the entries of participant
 * lists.
 */
const member = { userId: '', connectionId: '' } as const;
const kinds = { userId: '', cameraStreamId: '?', screenStreamId: '?' } as const;
/**
 * Used for the current track and for each one in the queue.
 */
const track = { title: '', requestedByName: 'name' } as const;
const signal = { fromConnectionId: '', fromUserId: '', payload: {} } as const;

/** The events whose content a store keeps as it is and a screen shows: what is odd there would take the screen down. */
const MODELS: EventModels<ChatHubEvents> = {
  PresenceChanged: TEXTS,
  AwayChanged: TEXTS,
  DndChanged: TEXTS,
  PhoneChanged: TEXTS,
  DenPresenceState: TEXTS,
  DenPresenceChanged: { userId: '' },
  ActivityChanged: { '*': '' },
  SpotifyActivityChanged: { '*': { title: '' } },
  ActivitySharingChanged: { serverIds: TEXTS },
  FriendRequestReceived: PERSON,
  DenEntryChanged: { visitorName: 'name' },
  LoungePresenceState: [inChannel],
  LoungePresenceChanged: inChannel,
  VoicePresenceState: [inChannel],
  VoicePresenceChanged: inChannel,
  ScreenShareState: [inChannel],
  ScreenShareChanged: inChannel,
  VoiceInviteReceived: { from: PERSON, serverId: '', channelId: '', channelName: 'name' },
  VoiceParticipants: { participants: [member] },
  VoicePeerJoined: member,
  VoiceStateChanged: member,
  VideoKindsChanged: kinds,
  VoiceSignal: signal,
  WatchersChanged: { channelId: '', watchers: { '?': { '*': TEXTS } } },
  IncomingCall: { conversationId: '', from: PERSON },
  ActiveCallChanged: { conversationId: '', other: PERSON },
  CallParticipants: { participants: [member] },
  CallPeerJoined: member,
  CallStateChanged: member,
  CallVideoKindsChanged: kinds,
  CallSignal: signal,
  MusicError: { channelId: '', message: '' },
  MusicStateChanged: { channelId: '', current: { '?': track }, queue: { '?': [track] } },
  SoundboardPlayed: { url: '' },
  MessageReceived: { ...MESSAGE, channelId: '' },
  MessageEdited: { ...MESSAGE, channelId: '' },
  MessageRejected: { channelId: '', reason: '' },
  ReactionsUpdated: { channelId: '', messageId: 0, reactions: REACTIONS },
  PollUpdated: { channelId: '', messageId: 0, poll: POLL },
  ReminderDue: { message: { channelId: '', content: 'text' } },
  BotRoleMention: { channelId: '', roleName: 'name', source: 'text', content: 'text' },
  MessageReactionNotification: { reactorName: 'name' },
  ChannelTableEntryAdded: { channelName: 'name', serverName: '?name', authorName: 'name' },
  SuggestionAdded: { authorName: 'name' },
  UserTyping: { channelId: '', userId: '' },
  DirectMessageReceived: inConversation,
  DirectMessageEdited: inConversation,
  DirectReactionsUpdated: { conversationId: '', messageId: 0, reactions: REACTIONS },
  DirectPollUpdated: { conversationId: '', messageId: 0, poll: POLL },
  DirectMessageReactionNotification: { reactorName: 'name' },
  ConversationUpdated: { conversationId: '', backgroundUrl: '?' },
  DirectBuzzReceived: { from: PERSON, conversationId: '' },
};

/** These tell by null that there is nothing. */
const MAY_BE_NULL: ReadonlySet<string> = new Set<keyof ChatHubEvents>([
  'ActivityChanged',
  'SpotifyActivityChanged',
  'ActiveCallChanged',
]);

/** What an event carries, for those who rely on its shape. Null for one that is to be passed over. */
export const validEvent = <Name extends keyof ChatHubEvents>(
  name: Name,
  sent: ChatHubEvents[Name],
): ChatHubEvents[Name] | null =>
  (sent[0] ?? null) === null && MAY_BE_NULL.has(name) ? sent : validContent(MODELS, name, sent);
