/*
 * Builds sample arguments for the events of both hubs, keyed by event name, for a test that
 * replays them to the page. Ids of people, channels and conversations come from the loaded demo
 * data, so most events concern something that the page can show. Within each function, a few
 * shared objects describe one person, one message and one track or table, and successive events
 * refer to the same ones. The mapped return types make a new hub event a type error here until it
 * has a sample.
 */
import type { Poll } from '#contract/chat/messages.ts';
import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { LoungeHubEvents } from '#contract/loungeHub.ts';
import type { TableSnapshot } from '#contract/places/tableGames.ts';
import type { DemoData } from './demoData.ts';

/**
 * Computed once when the module loads, so all timestamps of the samples are equal.
 */
const NOW = new Date().toISOString();

/** Creates one of each event, as the server sends them. */
export function createEveryEvent(known: DemoData): {
  /**
   * Each value is the argument list of a handler, not a single payload. `[[userId]]` passes one
   * argument that is an array, `[userId]` passes a plain id, and `[]` stands for an event without
   * arguments.
   */
  readonly [Name in keyof ChatHubEvents]: ChatHubEvents[Name];
} {
  // These are records that the server returned, which lets the samples spread or pass them whole
  // and still have every field.
  const { serverId, text, voice, friend, message, conversation, event } = known;
  const channelId = text.id;
  const conversationId = conversation.id;
  const userId = friend.id;
  // Events ending in `State` send a list of such records and those ending in `Changed` send one,
  // hence `[[inVoice]]` beside `[inVoice]` below.
  const inVoice = { channelId: voice.id, userIds: [userId] };
  // The same connection id appears in the joining, state, signal and leaving events, so that they
  // all concern one peer. Calls reuse these objects too.
  const peer = { userId, connectionId: 'a' };
  const kinds = { userId, cameraStreamId: 'b', screenStreamId: 'c' };
  const sound = { ...peer, muted: true, deafened: false, speaking: true };
  // Without `as const`, `reset` would have the type boolean instead of the literal `true`, and
  // `fromConnectionId` would be a plain string.
  const signal = { fromConnectionId: 'a', fromUserId: userId, payload: { reset: true } } as const;
  const reactions = [{ emoji: '🍲', userIds: [userId] }];
  // The numbers agree with each other: one option with one voter makes one vote in total. The poll
  // travels inside the new message and again in the two poll events.
  const poll: Poll = {
    id: 'p',
    question: 'Soup?',
    options: [{ id: 'o', text: 'Yes', voterIds: [userId] }],
    totalVotes: 1,
    closesAt: NOW,
    closed: false,
    allowAdd: true,
    creatorId: userId,
  };
  // Takes the remaining fields from a loaded message. The offset sets its id apart: a loaded
  // message 7 leads to a new message 1007. Edits, reactions, pins and the deletion below use this
  // id too, and so refer to the message that was just received.
  const newMessage = { ...message, id: message.id + 1_000, authorId: userId, content: 'Soup!', poll };
  // Keeps the id of `newMessage`, so the direct events can name `newMessage.id` and still mean
  // this message.
  const directMessage = { ...newMessage, conversationId, callDurationSeconds: 4 };
  // Serves both as the current track and as the only one in the queue.
  const track = {
    title: 'Slow Tide',
    webpageUrl: 'https://example.org',
    requestedBy: userId,
    requestedByName: 'Sam',
  };
  // The order matters to a caller that goes through the entries, because an object keeps its
  // string keys in the order they were written. A message is received before it is edited and
  // deleted, and a peer joins before it changes state and leaves.
  return {
    PresenceChanged: [[userId]],
    AwayChanged: [[userId]],
    DndChanged: [[userId]],
    PhoneChanged: [[userId]],
    DenPresenceState: [[userId]],
    DenPresenceChanged: [{ userId, inMyRoom: true }],
    ActivityChanged: [{ [userId]: 'Moth Hotel' }],
    SpotifyActivityChanged: [{ [userId]: { title: 'Slow Tide', artist: 'Marisol Vey' } }],
    ActivitySharingChanged: [{ enabled: true, friends: true, serverIds: [serverId] }],
    LoungePresenceState: [[inVoice]],
    LoungePresenceChanged: [inVoice],
    VoicePresenceState: [[inVoice]],
    VoicePresenceChanged: [inVoice],
    ScreenShareState: [[inVoice]],
    ScreenShareChanged: [inVoice],
    WatchersChanged: [{ channelId: voice.id, watchers: { [userId]: [userId] } }],
    CharacterChanged: [userId],
    FriendRequestReceived: [friend],
    FriendsChanged: [],
    ServersChanged: [],
    ChannelsChanged: [],
    MembersChanged: [],
    RolesChanged: [],
    DirectoryChanged: [],
    EventsChanged: [{ serverId }],
    EventAlert: [{ serverId, kind: 'startingSoon', name: event.name, locationName: 'Kitchen' }],
    MessageReceived: [{ ...newMessage, channelId }],
    MessageEdited: [{ ...newMessage, channelId }],
    ReactionsUpdated: [{ channelId, messageId: newMessage.id, reactions }],
    PollUpdated: [{ channelId, messageId: newMessage.id, poll }],
    MessagePinChanged: [{ channelId, messageId: newMessage.id, isPinned: true }],
    UserTyping: [{ channelId, userId }],
    MessageReactionNotification: [{ serverId, channelId, reactorName: 'Sam', emoji: '🍲', preview: 'Soup' }],
    MessageRejected: [{ channelId, reason: 'Too much soup.' }],
    ReminderDue: [{ message: newMessage }],
    BotRoleMention: [{ serverId, channelId, roleName: 'Games', source: 'steam', content: 'A game' }],
    ServerActivity: [{ serverId, channelId }],
    MessageDeleted: [{ channelId, messageId: newMessage.id }],
    ChannelTableChanged: [{ channelId }],
    ChannelTableEntryAdded: [
      {
        serverId,
        channelId,
        channelName: text.name,
        serverName: 'Porch',
        authorName: 'Sam',
        entryTitle: 'Soup',
      },
    ],
    DirectMessageReceived: [directMessage],
    DirectMessageEdited: [directMessage],
    DirectReactionsUpdated: [{ conversationId, messageId: newMessage.id, reactions }],
    DirectPollUpdated: [{ conversationId, messageId: newMessage.id, poll }],
    DirectPinChanged: [{ conversationId, messageId: newMessage.id, isPinned: true }],
    DirectTyping: [{ conversationId }],
    DirectMessageReactionNotification: [{ conversationId, reactorName: 'Sam', emoji: '🍲', preview: 'Soup' }],
    DirectMessageDeleted: [{ conversationId, messageId: newMessage.id }],
    DirectBuzzReceived: [{ from: friend, conversationId }],
    ConversationUpdated: [{ conversationId, backgroundUrl: '/soup.png' }],
    ScheduledSent: [],
    ScheduledFailed: [],
    DenEntryChanged: [{ id: 'd', ownerId: userId, visitorName: 'Sam', status: 'pending', expiresAt: NOW }],
    WatchChanged: [],
    VoiceInviteReceived: [{ from: friend, serverId, channelId: voice.id, channelName: voice.name }],
    VoiceParticipants: [{ participants: [peer] }],
    VoicePeerJoined: [peer],
    VoiceStateChanged: [sound],
    VideoKindsChanged: [kinds],
    VoiceSignal: [signal],
    SoundboardPlayed: [{ url: '/soup.ogg', userId }],
    VoicePeerLeft: [peer],
    VoiceMoved: [{ channelId: voice.id }],
    MusicStateChanged: [{ channelId: voice.id, active: true, current: track, queue: [track], paused: false }],
    MusicError: [{ channelId: voice.id, message: 'No soup.' }],
    AnnouncementChanged: [],
    SuggestionsChanged: [],
    SuggestionAdded: [{ authorId: userId, authorName: 'Sam', title: 'Soup' }],
    SuggestionStatusChanged: [{ status: 2, title: 'Soup', note: 'Soon' }],
    SuggestionDeleted: [{ title: 'Soup' }],
    ActiveCallChanged: [{ conversationId, other: friend, video: false }],
    IncomingCall: [{ conversationId, from: friend, video: true }],
    CallBusy: [{ conversationId, reason: 'callee' }],
    CallAccepted: [{ conversationId }],
    CallParticipants: [{ participants: [peer] }],
    CallPeerJoined: [peer],
    CallStateChanged: [sound],
    CallVideoKindsChanged: [kinds],
    CallSignal: [signal],
    CallPeerLeft: [peer],
    CallDeclined: [{ conversationId }],
    CallHandled: [{ conversationId }],
    CallMoved: [{ conversationId }],
    CallEnded: [{ conversationId }],
  };
}

/** Creates one of each event of an open 3D room, except for those that close the room. */
export function createEveryRoomEvent({
  friend,
  den,
}: DemoData): Omit<
  { readonly [Name in keyof LoungeHubEvents]: LoungeHubEvents[Name] },
  'LoungeSessionEnded' | 'LoungeSessionReplaced'
> {
  // The person in the room is the same friend as in the chat events, so the page can know the name
  // that belongs to this id.
  const userId = friend.id;
  // Ties the avatar to its emotes, reactions and pet events, and to the `AvatarLeft` that ends the
  // list.
  const connectionId = 'a';
  // Seat 12 is also the first of the table's `playerSeats`, so this avatar sits where the table
  // expects its first player.
  const avatar = {
    connectionId,
    userId,
    x: 1,
    z: 1,
    heading: 0,
    seat: 12,
    sentAt: 1,
    appearance: null,
    usingTablet: false,
    decorating: false,
  };
  // Sent as a new message and within the history, and then deleted by the same id.
  const newMessage = { id: 1_000, userId, content: 'Soup!', sentAt: NOW };
  // Seat 0 has moved and seat 1 is next, which the snapshot below repeats in its own `nextSeat`.
  // `TableMoved` sends the same move with index 1, directly after index 0, which the snapshot
  // already contains.
  const move = { index: 0, seat: 0, move: { from: 52, to: 36 }, nextSeat: 1 };
  // `TableChanged` sends this table again with revision 1001, one above the 1000 here, so it
  // counts as the later of the two.
  const table: TableSnapshot = {
    tableId: 0,
    revision: 1_000,
    serverTime: NOW,
    game: 'chess',
    seed: 1,
    status: 'playing',
    players: 2,
    playerUserIds: [userId, 'b'],
    playerSeats: [12, 13],
    moves: [move],
    nextSeat: 1,
    turnStartedAt: NOW,
    moveSeconds: 60,
    result: null,
    ranked: false,
  };
  // Names the same video as the single entry of `RoomQueue`.
  const state = { videoId: 'aaaaaaaaaaa', playing: true, position: 4, updatedAt: NOW, revision: 1_000 };
  // Again the order is part of the data: `RoomLayout` brings in the avatar before other events
  // mention its connection, and `AvatarLeft` comes last.
  return {
    RoomLayout: [[avatar]],
    AvatarChanged: [avatar],
    RoomEmote: [{ connectionId, emote: 'wave' }],
    RoomReaction: [{ connectionId, emoji: '🍲' }],
    PetAction: [{ connectionId, kind: 'feed' }],
    PetTrick: [{ connectionId, kind: 'roll' }],
    PetFollow: [{ connectionId, userId }],
    RoomChat: [newMessage],
    RoomChatHistory: [[newMessage]],
    RoomChatDeleted: [newMessage.id],
    RoomVideo: [{ state, serverTime: NOW }],
    RoomQueue: [[{ id: 1, videoId: 'aaaaaaaaaaa', addedBy: userId, voterIds: [userId] }]],
    RoomTables: [[table]],
    TableChanged: [{ ...table, revision: 1_001 }],
    TableMoved: [{ ...move, index: 1, tableId: 0, serverTime: NOW, outcome: null }],
    DoorsChanged: [[0]],
    DenEffect: [{ kind: 'feed', index: 0 }],
    DenChanged: [den],
    MemoriesChanged: [],
    NotesChanged: [],
    DenTracksChanged: [],
    AvatarLeft: [connectionId],
  };
}
