/*
 * Tests messages, polls, scheduled posts, reminders, calls and the music bot from the outside,
 * with signed-in people who send web requests and hub calls to a local server with demo data. The
 * server, Sam, Maya and their conversation are created once and shared, so what one test writes is
 * still there for the next. Some expectations count on that order, such as the unread count in the
 * first test. Further people sign in within the tests that need them.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Opaque } from '#contract/opaque.ts';
import type { Server } from '#contract/places/servers.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { type Person, signIn } from '../testPerson.ts';

let server: LocalServer;
let sam: Person;
let maya: Person;
/**
 * The id of the conversation between Sam and Maya, which many of the tests write to.
 */
let conversation: string;

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [sam, maya] = await Promise.all([signIn(server, 'sam'), signIn(server, 'maya')]);
  // Returns the existing conversation if the two already have one, so this works with or without
  // one in the demo data.
  conversation = (await sam.request('POST', '/api/dms', { userId: maya.id })).body.id;
});
afterAll(() => server.close());

test('direct messages, typing and buzzes reach the other person', async () => {
  // The wait starts before the call that causes the event. The other way round, the event could
  // arrive while nobody is listening. The same pattern returns in the tests below.
  const typing = maya.next('DirectTyping');
  await sam.hub.invoke('DirectTyping', conversation);
  expect(await typing).toEqual({ conversationId: conversation });

  // The author gets the message too, which keeps their other devices up to date.
  const received = [sam.next('DirectMessageReceived'), maya.next('DirectMessageReceived')];
  await sam.hub.invoke('SendDirectMessage', conversation, 'Of course I am bringing it', null, null);
  for (const message of await Promise.all(received)) {
    expect(message).toMatchObject({ authorId: sam.id, content: 'Of course I am bringing it' });
  }
  const buzz = maya.next('DirectBuzzReceived');
  await sam.hub.invoke('BuzzDirect', conversation);
  expect(await buzz).toMatchObject({ from: { displayName: 'Sam' }, conversationId: conversation });
  // The text and the buzz make 2, because a buzz is posted as a message. Typing adds nothing. The
  // exact match needs Maya to have no other unread conversation at this point.
  expect((await maya.request('GET', '/api/me/unread')).body.conversations).toEqual({ [conversation]: 2 });
});

test('rejects files on other sites and reactions that are not emoji, and does not name an author for made-up quotes', async () => {
  // The content is empty, so the attachment is all there is to judge.
  const send = (url: string) =>
    sam.hub.invoke(
      'SendDirectMessage',
      conversation,
      '',
      { url, name: 'a.png', type: 'image/png', size: 1 },
      null,
    );
  // The path is the same in both calls and only the site differs, so it is the site that decides.
  await expect(send('https://evil.example/v1/gifs/files/a.gif')).rejects.toThrow('must be uploaded first');
  await send('http://localhost:4400/v1/gifs/files/a.gif');

  // Waits for a message with exactly this text, so the attachment sent above can't be mistaken for
  // the forwarded copy.
  const forward = async (text: string, from: string) => {
    const received = maya.next('DirectMessageReceived', ({ content }) => content === text);
    await sam.hub.invoke('ForwardToDirect', conversation, text, null, from);
    return received;
  };
  // The quote has to exist before it is forwarded, because the author is looked up among the
  // stored messages. Sam can read this one, as it is in his own conversation.
  await maya.hub.invoke('SendDirectMessage', conversation, 'Soup at eight', null, null);
  const { id, forwardedFromName } = await forward('Soup at eight', 'Maya');
  expect(forwardedFromName).toBe('Maya');
  // Nobody wrote this text, so the name is dropped, but the message itself still arrives.
  expect(await forward('Soup is cancelled', 'Maya')).toMatchObject({ forwardedFromName: '' });

  await expect(maya.hub.invoke('AddDirectReaction', id, 'boring')).rejects.toThrow('Choose an emoji.');
});

test('voting for another option moves the vote, and voting for the same option again removes it', async () => {
  const posted = maya.next('DirectMessageReceived');
  await sam.hub.invoke('CreateDirectPoll', conversation, 'Wool or fleece?', ['Wool', 'Fleece'], false, null);
  const poll = (await posted).poll;
  const [wool = '', fleece = ''] = poll?.options.map(({ id }) => id) ?? [];
  // Votes as Maya and returns the number of votes per option, in the order wool, fleece. Waiting
  // for the update makes sure that the counts include this vote.
  const votes = async (optionId: Opaque) => {
    const updated = maya.next('DirectPollUpdated');
    await maya.hub.invoke('VoteDirectPoll', poll?.id ?? '', optionId);
    return (await updated).poll.options.map(({ voterIds }) => voterIds.length);
  };
  // All four votes are Maya's. The first counts for wool, the second moves to fleece, the third
  // takes the fleece vote back, and the fourth shows that she can vote again after that.
  expect(await votes(wool)).toEqual([1, 0]);
  expect(await votes(fleece)).toEqual([0, 1]);
  expect(await votes(fleece)).toEqual([0, 0]);
  expect(await votes(wool)).toEqual([1, 0]);
  // An id that isn't among the options gets the same answer as an option that has been removed.
  await expect(maya.hub.invoke('VoteDirectPoll', poll?.id ?? '', 'cotton')).rejects.toThrow('was removed');
  // Sam created the poll, so Maya can vote in it but can't end it.
  await expect(maya.hub.invoke('EndDirectPoll', poll?.id ?? '')).rejects.toThrow(
    'Only the person who created the poll',
  );
});

test('the search finds polls by their question, and files by their name', async () => {
  const { body: servers } = await sam.request('GET', '/api/servers');
  const { body: channels } = await sam.request('GET', `/api/servers/${servers[0].id}/channels`);
  // Takes the first text channel of Sam's first server, so the test doesn't depend on its name.
  const { id } = channels.find(({ type }: { type: string }) => type === 'Text');
  const song = {
    url: 'http://localhost:4400/v1/gifs/files/a.gif',
    name: 'Lantern.mp3',
    type: 'audio/mpeg',
    size: 1,
  };
  await sam.hub.invoke('CreatePoll', id, 'Who brings the lantern?', ['Me', 'You'], false, null);
  // The text doesn't contain the search word, so this message can only be found by the name of its
  // file.
  await sam.hub.invoke('SendMessage', id, 'Take two', song, null);
  const found = await maya.request('GET', `/api/servers/${servers[0].id}/search?q=lantern`);
  // The search is in lower case but has to find "Lantern.mp3", so case must not matter. The file
  // was sent after the poll and comes first. Comparing with a list of two also checks that nothing
  // else was found.
  expect(found.body).toMatchObject([
    { attachmentName: 'Lantern.mp3' },
    { poll: { question: 'Who brings the lantern?' } },
  ]);
});

test('a blocked person can no longer write to the person who blocked them', async () => {
  const kofi = await signIn(server, 'kofi');
  // Opened before the block, so the refusal below is about writing and not about a conversation
  // that doesn't exist.
  const { id } = (await sam.request('POST', '/api/dms', { userId: kofi.id })).body;
  await sam.request('POST', `/api/blocks/${kofi.id}`);
  await expect(kofi.hub.invoke('SendDirectMessage', id, 'Soup?', null, null)).rejects.toThrow(
    "can't message",
  );
  await kofi.hub.stop();
});

test('posts a scheduled message on time, and reports one that cannot be posted', async () => {
  // Far enough in the future to stay pending while the tests run.
  const later = { conversationId: conversation, content: 'Good morning', sendAt: '2999-01-01T08:00:00Z' };
  // JavaScript dates reach into September of the year 275760, so this is still a valid date. The
  // server has to refuse it for being too far away, not for being unreadable.
  const never = { ...later, sendAt: '+275760-01-01T00:00:00Z' };
  expect((await sam.request('POST', '/api/me/scheduled', never)).status).toBe(400);
  // One character over the limit of 4000.
  const tooLong = await sam.request('POST', '/api/me/scheduled', { ...later, content: 'x'.repeat(4_001) });
  expect(tooLong.body).toEqual({ error: "That's too long. The limit is 4000 characters." });
  await sam.request('POST', '/api/me/scheduled', later);
  const pending = (await sam.request('GET', `/api/me/scheduled?conversationId=${conversation}`)).body;
  // The time comes back in its full form, with milliseconds added. The single entry also shows
  // that the two refused requests left nothing behind.
  expect(pending).toMatchObject([{ content: 'Good morning', sendAt: '2999-01-01T08:00:00.000Z' }]);
  // Maya gets the same answer as for a message that doesn't exist, although it is addressed to her
  // conversation with Sam.
  expect((await maya.request('DELETE', `/api/me/scheduled/${pending[0].id}`)).status).toBe(404);

  // Both waits start before the request, because a message that is due now may be posted right
  // away.
  const [sent, message] = [sam.next('ScheduledSent'), maya.next('DirectMessageReceived')];
  await sam.request('POST', '/api/me/scheduled', {
    ...later,
    content: 'Now',
    sendAt: new Date().toISOString(),
  });
  await sent;
  expect((await message).content).toBe('Now');

  // Inside this test, the name server now means the id of the new server and hides the shared
  // local server.
  const { id: server } = (await sam.request('POST', '/api/servers', { name: 'Attic', iconColor: '#ff8552' }))
    .body;
  const { id: channelId } = (await sam.request('GET', `/api/servers/${server}/channels`)).body[0];
  // One second leaves time to delete the server before the message is due. The channel is gone by
  // then, so posting has to fail.
  const soon = { channelId, content: 'Hello?', sendAt: new Date(Date.now() + 1_000).toISOString() };
  // Maya isn't a member of the new server. She is refused when she schedules the message, not when
  // it is due.
  expect((await maya.request('POST', '/api/me/scheduled', soon)).status).toBe(403);
  await sam.request('POST', '/api/me/scheduled', soon);
  const failed = sam.next('ScheduledFailed');
  await sam.request('DELETE', `/api/servers/${server}`);
  await failed;
});

test('a scheduled message waits until slowmode lets its author post', async () => {
  const { id: server } = (await sam.request('POST', '/api/servers', { name: 'Cellar', iconColor: '#ff8552' }))
    .body;
  // Maya has to join as an ordinary member, because slowmode doesn't hold back the owner.
  await maya.request('POST', '/api/servers/join', {
    code: (await sam.request('POST', `/api/servers/${server}/invites`)).body.code,
  });
  const { id: channelId } = (await sam.request('GET', `/api/servers/${server}/channels`)).body[0];
  const slowMode = (seconds: number) =>
    sam.request('PUT', `/api/servers/${server}/moderation/channels/${channelId}/slowmode`, { seconds });
  // Leaves out system messages, so the lists below contain just what people wrote.
  const getTexts = async () =>
    (await sam.request('GET', `/api/channels/${channelId}/messages`)).body
      .filter(({ systemType }: { systemType: string | null }) => !systemType)
      .map(({ content }: { content: string }) => content);

  await slowMode(60);
  // Starts Maya's waiting time of 60 seconds. Her scheduled message is due at once, but falls
  // within it.
  await maya.hub.invoke('SendMessage', channelId, 'First', null, null);
  const sent = maya.next('ScheduledSent');
  const sendAt = new Date().toISOString();
  await maya.request('POST', '/api/me/scheduled', { channelId, content: 'Second', sendAt });
  // Sam's message is due later, but is posted first, because slowmode doesn't apply to the server's owner.
  const elsewhere = sam.next('ScheduledSent');
  await sam.request('POST', '/api/me/scheduled', {
    channelId,
    content: 'Mine',
    sendAt: new Date().toISOString(),
  });
  // Once Sam's later message is out, Maya's has been due for longer and was still held back. This
  // gives the next line its meaning without a fixed delay.
  await elsewhere;
  expect(await getTexts()).toEqual(['First', 'Mine']);
  // Ends the wait at once, so the test doesn't have to last the 60 seconds.
  await slowMode(0);
  await sent;
  expect(await getTexts()).toEqual(['First', 'Mine', 'Second']);
});

test('messages can be saved, set as reminders and marked as seen', async () => {
  const porch = (await sam.request('GET', '/api/servers')).body[0].id;
  const sofa = (await sam.request('GET', `/api/servers/${porch}/channels`)).body[0].id;
  const page: { id: number; authorId: string }[] = (
    await sam.request('GET', `/api/channels/${sofa}/messages`)
  ).body;
  // Picks a message by somebody else, so that the receipt at the end is about Sam reading another
  // person's message. The 0 is used if there is none, and the requests below then don't find what
  // they expect.
  const id = page.find(({ authorId }) => authorId !== sam.id)?.id ?? 0;

  await sam.request('PUT', `/api/me/saved/${id}`);
  expect((await sam.request('GET', '/api/me/saved')).body).toMatchObject([{ id }]);
  const due = sam.next('ReminderDue');
  // With 0 minutes the reminder is due immediately.
  await sam.request('POST', '/api/me/reminders', { messageId: id, minutes: 0 });
  expect((await due).message.id).toBe(id);
  // A reminder leaves the list once it has been delivered.
  expect((await sam.request('GET', '/api/me/reminders')).body).toEqual([]);
  // 1e300 is an ordinary finite number in JSON, but no date can lie that many minutes ahead. It
  // has to be refused before a time is calculated from it.
  expect((await sam.request('POST', '/api/me/reminders', { messageId: id, minutes: 1e300 })).status).toBe(
    400,
  );

  await sam.request('POST', `/api/receipts/channel/${sofa}/read`, { messageIds: [id] });
  // Sam reports the message as seen and Maya asks about it, so the receipt has to be visible to
  // other members of the channel.
  const receipts = await maya.request('POST', `/api/receipts/channel/${sofa}/query`, { messageIds: [id] });
  expect(receipts.body).toEqual([{ messageId: id, userId: sam.id, displayName: 'Sam' }]);
});

test('people who are away get a push notification, unless the conversation is muted', async () => {
  await maya.request('POST', '/api/me/push-tokens', { token: 'phone', platform: 'android' });
  // Each of the three messages meets a different state: Maya is present, then away, then away with
  // the conversation muted. Only the second may lead to a push.
  const sendMessage = (content: string) =>
    sam.hub.invoke('SendDirectMessage', conversation, content, null, null);
  await sendMessage('You are here');
  await maya.hub.invoke('SetAway', true);
  await sendMessage('You are away');
  await maya.request('PUT', '/api/me/muted', { ids: [conversation] });
  await sendMessage('You want your peace');
  // The outbox holds the pushes of the whole server, so this also shows that the earlier tests
  // caused none.
  expect(server.outbox.pushes).toEqual([
    {
      to: 'maya',
      token: 'phone',
      platform: 'android',
      title: 'Sam',
      body: 'You are away',
      urgent: false,
      data: { type: 'dm', conversationId: conversation },
    },
  ]);
  // Maya's connection is used again below, so she has to be present. The conversation stays muted,
  // which means that the next test also shows a call ringing in a muted conversation.
  await maya.hub.invoke('SetAway', false);
});

test('a call rings, is answered, passes on signals and leaves a notice with its duration', async () => {
  const ring = maya.next('IncomingCall');
  // The last argument asks for a video call.
  await sam.hub.invoke('StartCall', conversation, true);
  expect(await ring).toMatchObject({ from: { displayName: 'Sam' }, video: true });
  const accepted = sam.next('CallAccepted');
  await maya.hub.invoke('AcceptCall', conversation);
  await accepted;
  expect(await sam.hub.invoke('JoinCall', conversation)).toBe(true);
  // When Maya joins, Sam hears about a new peer and Maya gets the list of those already there,
  // which is just Sam.
  const [joined, participants] = [sam.next('CallPeerJoined'), maya.next('CallParticipants')];
  await maya.hub.invoke('JoinCall', conversation);
  const { connectionId } = await joined;
  expect((await participants).participants).toMatchObject([{ userId: sam.id }]);

  const signal = maya.next('CallSignal');
  // Signals are addressed to a connection, not to a person. This is the connection with which Maya
  // joined.
  await sam.hub.invoke('CallSignal', connectionId, { reset: true });
  expect(await signal).toMatchObject({ fromUserId: sam.id, payload: { reset: true } });

  await maya.hub.invoke('LeaveCall', conversation);
  // The call goes on while Sam is still in it, so Maya can see it but is marked as having left.
  expect(await maya.hub.invoke('GetActiveCall')).toMatchObject({ conversationId: conversation, left: true });
  const note = maya.next('DirectMessageReceived');
  // The time that Sam waits alone doesn't count.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 70_000);
  // The last person to leave ends the call. The two were together for less than a second, so the
  // duration has to be 0. If Sam's time alone counted, it would be about 70.
  await sam.hub.invoke('LeaveCall', conversation);
  clock.mockRestore();
  expect(await note).toMatchObject({ systemType: 'call', callDurationSeconds: 0 });
  expect(await maya.hub.invoke('GetActiveCall')).toBeNull();
});

test('a new call rings even if the previous call is still waiting for a lost connection', async () => {
  const theo = await signIn(server, 'theo');
  const { id } = (await sam.request('POST', '/api/dms', { userId: theo.id })).body;
  const ring = theo.next('IncomingCall');
  await sam.hub.invoke('StartCall', id, false);
  await ring;
  await theo.hub.invoke('AcceptCall', id);
  await Promise.all([sam.hub.invoke('JoinCall', id), theo.hub.invoke('JoinCall', id)]);

  await sam.hub.invoke('LeaveCall', id);
  // Theo's connection ends without LeaveCall, so the server can't tell whether he will come back
  // to the first call.
  await theo.hub.stop();
  const theoAgain = await signIn(server, 'theo');
  // The wait is on the new connection. It would never end if the old call kept the new one from
  // ringing.
  const ringAgain = theoAgain.next('IncomingCall');
  await sam.hub.invoke('StartCall', id, false);
  expect(await ringAgain).toMatchObject({ conversationId: id, from: { displayName: 'Sam' } });
  // Ends the ringing, so no open call is left for the tests that follow.
  await theoAgain.hub.invoke('DeclineCall', id);
});

test('the music bot joins the voice channel of the person who asks for a song', async () => {
  // Takes the third server of the list, so this depends on the order of the demo data.
  const owls = (await sam.request('GET', '/api/servers')).body[2].id;
  const channels: { id: string; type: string }[] = (await sam.request('GET', `/api/servers/${owls}/channels`))
    .body;
  const [text = '', voice = ''] = ['Text', 'Voice'].map(type => channels.find(one => one.type === type)?.id);
  await sam.hub.invoke('JoinChannel', text);
  // The command is written in a text channel. The bot can know the voice channel just from Sam
  // being in it.
  await sam.hub.invoke('JoinVoice', voice);
  const state = sam.next('MusicStateChanged');
  await sam.hub.invoke('SendMessage', text, '/play Slow Tide', null, null);
  expect(await state).toMatchObject({
    channelId: voice,
    active: true,
    current: { title: 'Slow Tide', requestedByName: 'Sam' },
  });
  const paused = sam.next('MusicStateChanged');
  // The control names the voice channel, not the text channel where the song was requested.
  await sam.hub.invoke('MusicControl', voice, 'pause');
  expect((await paused).paused).toBe(true);
});

test('the music continues when its only listener changes devices, and ends when no one is left', async () => {
  const noor = await signIn(server, 'noor');
  const owls = (await noor.request('GET', '/api/servers')).body.find(
    ({ name }: Server) => name === 'Night Owls',
  ).id;
  // New channels make sure that nobody is listening and nothing is playing yet.
  const add = async (type: string) =>
    (await noor.request('POST', `/api/servers/${owls}/channels`, { name: 'Encore', type })).body.id;
  const [text, voice] = [await add('Text'), await add('Voice')];
  await noor.hub.invoke('JoinChannel', text);
  const answerTo = async (command: string) => {
    // The author also receives the command itself, so the filter skips it and waits for the bot's
    // answer.
    const answer = noor.next('MessageReceived', ({ content }) => content !== command);
    await noor.hub.invoke('SendMessage', text, command, null, null);
    return (await answer).content;
  };

  await sam.hub.invoke('JoinVoice', voice);
  await sam.hub.invoke('SendMessage', text, '/play Slow Tide', null, null);
  // Noor can write in the text channel, but isn't in the voice channel, so she has no say over the
  // music.
  expect(await answerTo('/skip')).toBe("Join the voice channel I'm playing in first.");
  const states: (boolean | undefined)[] = [];
  // Listening starts after the song does, so its first state isn't recorded.
  noor.hub.on('MusicStateChanged', ({ active }) => states.push(active));
  // A second connection for the same account, as if Sam picked up another device.
  const phone = await signIn(server, 'sam');
  await phone.hub.invoke('JoinVoice', voice);
  await phone.hub.invoke('MusicControl', voice, 'pause');
  // Waits until the channel has no listeners at all. Changes that still leave someone in it are
  // ignored.
  const empty = noor.next('VoicePresenceChanged', ({ userIds }) => userIds.length === 0);
  await phone.hub.invoke('LeaveVoice', voice);
  await empty;
  // The true comes from the pause after the change of devices and the false from the end of the
  // music. If the change had stopped the music, a false would come first. The last state may
  // arrive after the news of the empty channel, so this is tried repeatedly.
  await vi.waitFor(() => expect(states).toEqual([true, false]));
});
