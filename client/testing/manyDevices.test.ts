// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Suggestion, SuggestionStatus } from '#contract/installation/suggestions.ts';
import type { ServerEventInput } from '#contract/places/events.ts';
import { Permission, type ServerRole } from '#contract/places/roles.ts';
import type { Channel, Server } from '#contract/places/servers.ts';
import { createQueue, wait } from '#core/async.ts';
import { combineStops } from '#core/listeners.ts';
import { SUGGESTION_STATUSES } from '#core/suggestions/suggestionRules.ts';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { closePage, openPage } from '#core/testing/page.ts';
import { runRandomWalk, SEEDS } from '#core/testing/randomWalk.ts';
import { choose, fill, click as pressButton } from '#core/testing/screen.ts';
import { hasPermissionBit } from '#rules/permissions.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { inviteFriend, type Person } from '../../localserver/testPerson.ts';
import { openDeskForms } from './deskForms.tsx';

/**
 * A seeded random walk changes the same records from several devices at once, while the desk's
 * connection hangs, breaks, slows down and recovers. Before each test, a local server is filled
 * with people and Sam's server. The phone and Sam talk to it directly, but the page goes through
 * the faulty connection. `openChoices` then creates the shared records and pairs each changeable
 * value with a way to write it and a way to read it back. The test keeps track of the values that
 * each may have by now. Its check compares these with the server, and the desk's own lists with
 * fresh responses.
 */
let server: LocalServer;
let connection: FaultyConnection;
/** Maya's second device, and a friend who changes the same records. Unlike the desk, both have a good connection. */
let phone: Person;
let sam: Person;
/** Two people whom Maya blocks: the first at her desk, the second on her phone. */
let strangers: readonly Person[];
/** Maya's client at her desk. She is signed in, but no screens are rendered. */
let desk: Awaited<ReturnType<typeof openDesk>>;
/** API path of Sam's server, where Maya is an administrator. */
let porch: string;

/**
 * Loads the client's modules when called, which `beforeEach` does only after `openPage`. Login
 * comes before `startClient` and `startEvents`, so both start with Maya signed in.
 */
async function openDesk() {
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('maya', 'porch-light');
  const { startClient } = await import('../workspace/startClient.ts');
  const { startEvents } = await import('#core/servers/events.ts');
  // Spreading a module copies the values that its exports have at this moment. If two modules
  // export the same name, the later spread wins.
  return {
    useAuth,
    end: combineStops([startClient(), startEvents()]),
    ...(await import('#core/requests/api.ts')),
    ...(await import('#core/messages/chat.ts')),
    ...(await import('#core/servers/servers.ts')),
    ...(await import('#core/servers/serverLists.ts')),
    ...(await import('#core/servers/events.ts')),
    ...(await import('#core/people/blocks.ts')),
    ...(await import('#core/people/presence.ts')),
    ...(await import('#core/settings/settings.ts')),
    ...(await import('#core/settings/mutedSync.ts')),
    ...(await import('#core/suggestions/ideaChanges.ts')),
    ...(await import('#core/suggestions/suggestions.ts')),
  };
}

/**
 * Returns the body alone, without looking at the status. It reads through the phone unless told
 * otherwise, so the answer comes from the server and not from anything that the desk remembers.
 */
const get = async (path: string, person = phone) => (await person.request('GET', path)).body;

beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  // Maya has to exist first, because her requests supply the invite codes for everyone who
  // follows.
  phone = await inviteFriend(server, 'maya', '');
  sam = await inviteFriend(server, 'sam', (await phone.request('POST', '/api/invites')).body.code);
  const newcomer = async (name: string) =>
    inviteFriend(server, name, (await phone.request('POST', '/api/invites')).body.code);
  strangers = [await newcomer('theo'), await newcomer('kofi')];
  porch = `/api/servers/${(await sam.request('POST', '/api/servers', { name: 'Porch', iconColor: '#ff8552' })).body.id}`;
  const { code } = (await sam.request('POST', `${porch}/invites`)).body;
  // The phone joins for Maya's account, so the desk is a member too. This happens before the desk
  // signs in, so its first load can already include the server.
  await phone.request('POST', '/api/servers/join', { code });
  // The page gets the faulty connection instead of the server itself. With `server` here, none of
  // the faults in the walk would reach the desk.
  openPage(connection);
  desk = await openDesk();
  await vi.waitFor(() => expect(desk.useChat.getState().connected).toBe(true));
});
afterEach(async () => {
  // The client is stopped before the page, the server and the connection that it uses are closed.
  desk.end();
  await closePage(server);
  await connection.close();
});

const EVENT = {
  name: 'Soup',
  description: null,
  locationType: 'External',
  channelId: null,
  externalLocation: 'the kitchen',
  startTime: '2030-01-01T18:00:00.000Z',
  frequency: 'DoesNotRepeat',
  coverImageUrl: null,
} as const satisfies ServerEventInput;

/** A value that only one person changes, on one device. Others may change other parts of the same record. */
type Choice = {
  /** Returns the next value to save. Each `number` is used only once. */
  value(number: number): unknown;
  /**
   * `never` lets each choice declare its own parameter type, such as string, number or boolean,
   * and still fit this type. The price is that the caller has to cast the value.
   */
  write(value: never): Promise<unknown>;
  /**
   * Must give the value in the same form as `value` does, because the check compares the two by
   * equality.
   */
  read(): Promise<unknown>;
  /** Lets only one device at a time load and save the record. For records that can only be sent as a whole. */
  readonly enqueue?: ReturnType<typeof createQueue>;
};

/** Changes one field of a record that can only be sent as a whole, as another client would. */
const changeField = async (person: Person, path: string, change: object, readPath = path) =>
  person.request('PUT', path, { ...(await get(readPath, person)), ...change });

/**
 * Gives a different text for each number, so a value that was overwritten by an older one can be
 * told apart from it.
 */
const text = (number: number) => `no. ${number}`;
const isEven = (number: number) => number % 2 === 0;

/**
 * Runs an action that never rejects, and throws if the page doesn't show its result afterwards. Also throws if the page
 * already shows the result, because nobody would press the button then.
 */
async function pressAndCheck(isShown: () => boolean, run: () => Promise<void>): Promise<void> {
  if (isShown()) throw new Error('nothing to press');
  await run();
  // The error makes a silent failure look like a rejected request. `change` then keeps both the
  // old and the new value as possible.
  if (!isShown()) throw new Error('not done');
}

/** The values that each choice may have on the server: several while it is unknown whether the last change worked. */
type Possible = Map<string, readonly unknown[]>;

/** Creates the records on the server. Returns every change that the test can make to them. */
async function openChoices() {
  const make = async (person: Person, path: string, body: object) =>
    (await person.request('POST', path, body)).body;
  const serverId = porch.split('/').at(-1) ?? '';
  // The first role is the highest, so it is shown as the member's role in the server.
  const [chef, staff, cooks]: readonly ServerRole[] = [
    await make(sam, `${porch}/roles`, { name: 'Chef', color: null, permissions: 0 }),
    await make(sam, `${porch}/roles`, {
      name: 'Staff',
      color: null,
      permissions: 2 ** Permission.Administrator,
    }),
    await make(sam, `${porch}/roles`, { name: 'Cooks', color: null, permissions: 0 }),
  ];
  // The test adds and removes only Chef here. Maya keeps Staff, and with it the administrator
  // permission that her own changes to the server rely on.
  const rolesOfMaya = `${porch}/members/${phone.id}/roles`;
  await sam.request('POST', `${rolesOfMaya}/${staff?.id}`);
  const { id: eventId } = await make(sam, `${porch}/events`, EVENT);
  const [channel] = await get(`${porch}/channels`);
  const sofa = await make(phone, '/api/watch/collections', { name: 'Sofa', description: '', shared: false });
  const sofaPath = `/api/watch/collections/${sofa.id}`;
  await make(phone, `${sofaPath}/entries`, { kind: 'movie', tmdbId: null, title: 'Up' });
  const idea = await (async () => {
    await make(sam, '/api/suggestions', { title: 'A porch', body: '', images: [] });
    return (await get('/api/suggestions')).items[0];
  })();
  desk.useServers.getState().select(serverId);
  // Follow these lists, as a screen that shows them would.
  for (const list of ['channels', 'roles', 'members'] as const) desk.followList(serverId, list);
  // The check also compares the desk's ideas with the server, so the board has to count as open
  // even though no screen shows it.
  desk.setBoardOpen(true);

  // Two columns of one row: the desk changes the portions while Sam changes the dish.
  const columns = [
    { id: 'dish', name: 'Dish', type: 'text', options: [] },
    { id: 'portions', name: 'Portions', type: 'number', options: [] },
  ];
  const { id: menuId } = await make(sam, `${porch}/channels`, { name: 'menu', type: 'Text' });
  const menu = `/api/channels/${menuId}/table`;
  await changeField(sam, `${menu}/`, { enabled: true, columns });
  // Two revisions are involved: the table's own, renamed to `schemaRevision` here, and the one
  // inside the row. Saving a row sends both.
  const loadMenu = async () => {
    const { revision, rows } = await get(`${menu}/`);
    return { schemaRevision: revision, row: rows[0] };
  };
  // `loadMenu` runs after the columns were saved, so the new row is sent with the revision of the
  // table that has them.
  await make(sam, `${menu}/rows`, { ...(await loadMenu()), cells: { dish: 'Soup' } });

  // Looks the server up by id, because `makeServer` adds others to the list during the walk.
  // `loadChannel` does the same on account of `makeChannel`.
  const loadServer = async () => (await get('/api/servers')).find(({ id }: Server) => id === serverId);
  const loadRole = async () => (await get(`${porch}/roles`)).find(({ id }: ServerRole) => id === cooks?.id);
  const loadChannel = async () =>
    (await get(`${porch}/channels`)).find(({ id }: Channel) => id === channel.id);
  const loadFilm = async () => (await get(sofaPath)).entries[0];
  const loadIdea = async () => (await get('/api/suggestions')).items[0];
  const [theo = '', kofi = ''] = strangers.map(({ id }) => id);
  const isBlocked = async (userId: string) =>
    (await get('/api/blocks')).some(({ id }: Person) => id === userId);
  const hasCookPermission = async (bit: number) => hasPermissionBit((await loadRole()).permissions, bit);
  const isMuted = async (id: string) => (await get('/api/me/muted')).includes(id);

  // Presence is the one value that both of Maya's devices change. This flips on every write, even
  // one that fails, so the first goes through the desk, the second through the phone, and so on.
  let isAtDesk = false;

  // Mood and now text share one queue, and the two cells of the menu row share the other. Each
  // write sends the whole record, so if both loaded it at once, the later save would put back the
  // old value of the other field.
  const [extras, row] = [createQueue(), createQueue()];

  // The forms need the ids of existing records, so they are opened last. The role is Cooks, which
  // nobody in this test is given, so switching its permission doesn't change what Maya may do.
  const forms = await openDeskForms({
    serverId,
    eventId,
    roleId: cooks?.id ?? '',
    ideaId: idea.id,
    collectionId: sofa.id,
    channelId: menuId,
  });
  const choices: Readonly<Record<string, Choice>> = {
    serverName: {
      value: text,
      write: (name: string) => desk.useServers.getState().update(serverId, { name }),
      read: async () => (await loadServer()).name,
    },
    serverColour: {
      // Pads the decimal number to six digits, which are also valid hexadecimal digits: 12 becomes
      // `#000012`.
      value: number => `#${String(number).padStart(6, '0')}`,
      write: (iconColor: string) => phone.request('PATCH', porch, { iconColor }),
      read: async () => (await loadServer()).iconColor,
    },
    roleInServer: {
      value: isEven,
      write: (isChef: boolean) => sam.request(isChef ? 'POST' : 'DELETE', `${rolesOfMaya}/${chef?.id}`),
      read: async () => (await loadServer()).role === 'Chef',
    },
    channelName: {
      value: text,
      write: (name: string) => desk.api.updateChannel(serverId, channel.id, { name }),
      read: async () => (await loadChannel()).name,
    },
    channelTopic: {
      value: text,
      write: (topic: string) => sam.request('PATCH', `${porch}/channels/${channel.id}`, { topic }),
      read: async () => (await loadChannel()).topic,
    },
    canBan: {
      value: isEven,
      write: (requested: boolean) =>
        forms.save('role', async () => {
          // The switch is looked up in the document right after this, so its tab has to be opened
          // first.
          await pressButton('Permissions');
          const isOn = document.querySelector('[aria-label="Ban Members"]')?.getAttribute('aria-checked');
          // The button toggles, so pressing it when the permission is already as requested would
          // set the opposite. `aria-checked` is text, hence the comparison with `"true"` or
          // `"false"`.
          if (isOn === `${requested}`) throw new Error('nothing to press');
          await pressButton('Ban Members');
        }),
      read: () => hasCookPermission(Permission.BanMembers),
    },
    ownName: {
      value: text,
      write: (displayName: string) => desk.useAuth.getState().updateProfile({ displayName }),
      read: async () => (await get('/api/me')).displayName,
    },
    ownStatus: {
      value: text,
      write: (customStatus: string) => phone.request('PATCH', '/api/me', { customStatus }),
      read: async () => (await get('/api/me')).customStatus,
    },
    presence: {
      value: number => (isEven(number) ? 'dnd' : 'online'),
      async write(presence: 'dnd' | 'online') {
        isAtDesk = !isAtDesk;
        if (!isAtDesk) return phone.hub.invoke('SetStatus', presence);
        // `setStatus` doesn't reject when it fails, so its success is judged by the status that
        // the desk shows for Maya afterwards.
        await pressAndCheck(
          () => desk.useAuth.getState().user?.status === presence,
          () => desk.usePresence.getState().setStatus(presence),
        );
      },
      read: async () => (await get('/api/me')).status,
    },
    mood: {
      value: text,
      enqueue: extras,
      // The profile is saved under `me` but loaded under Maya's id, so `changeField` gets a
      // separate path to read from.
      write: (mood: string) => changeField(phone, '/api/profiles/me', { mood }, `/api/profiles/${phone.id}`),
      read: async () => (await get(`/api/profiles/${phone.id}`)).mood,
    },
    nowText: {
      value: text,
      enqueue: extras,
      write: (nowText: string) =>
        changeField(phone, '/api/profiles/me', { nowText }, `/api/profiles/${phone.id}`),
      read: async () => (await get(`/api/profiles/${phone.id}`)).nowText,
    },
    eventName: {
      value: text,
      write: (name: string) => forms.save('event', () => fill('Event Topic', name)),
      read: async () => (await get(`/api/events/${eventId}`)).name,
    },
    rating: {
      // Stays within 1 to 10: number 19 gives 10 and number 20 gives 1. The form offers these as
      // `10/10` and `1/10`.
      value: number => 1 + (number % 10),
      write: (rating: number) => forms.save('progress', () => choose('Personal rating', `${rating}/10`)),
      read: async () => (await loadFilm()).rating,
    },
    ideaStatus: {
      // Gives 0 to 4, used as an index into `SUGGESTION_STATUSES` to find the label to choose:
      // number 7 gives status 2.
      value: number => number % 5,
      write: (status: SuggestionStatus) =>
        forms.save('idea', async () => {
          const isShown = ({ id, status: now }: Suggestion) => id === idea.id && now === status;
          if (desk.ideas.now()?.items.some(isShown)) throw new Error('nothing to press');
          await choose('Status', SUGGESTION_STATUSES[status]?.label ?? '');
        }),
      read: async () => (await loadIdea()).status,
    },
    portions: {
      // Text rather than a number, because it is typed into a field and the cell is compared with
      // it by equality: `'12'` wouldn't match 12.
      value: number => `${number}`,
      enqueue: row,
      write: (portions: string) => forms.save('entry', () => fill('Portions', portions)),
      read: async () => (await loadMenu()).row.cells.portions,
    },
    dish: {
      value: text,
      enqueue: row,
      async write(dish: string) {
        // Loads the row just before saving, to send its current revision and to keep the portions
        // that the desk entered. The shared `row` queue keeps the desk from saving in between.
        const { schemaRevision, row: now } = await loadMenu();
        const body = { schemaRevision, revision: now.revision, cells: { ...now.cells, dish } };
        return sam.request('PUT', `${menu}/rows/${now.id}`, body);
      },
      read: async () => (await loadMenu()).row.cells.dish,
    },
    blockedAtDesk: {
      value: isEven,
      write: (requested: boolean) => desk[requested ? 'block' : 'unblock'](theo),
      read: () => isBlocked(theo),
    },
    blockedOnPhone: {
      value: isEven,
      write: (requested: boolean) => phone.request(requested ? 'POST' : 'DELETE', `/api/blocks/${kofi}`),
      read: () => isBlocked(kofi),
    },
    mutedAtDesk: {
      value: isEven,
      write: async (requested: boolean) => {
        const { mutedChannels, toggleMuteChannel } = desk.useSettings.getState();
        // The store can only toggle, so it is called only if the channel isn't yet as requested.
        if (mutedChannels.includes(channel.id) !== requested) toggleMuteChannel(channel.id);
        // Pushes even if nothing was toggled, because an earlier push may have failed and left the
        // server with the old list.
        await desk.pushMutedChannels();
      },
      read: () => isMuted(channel.id),
    },
  };
  return choices;
}

test.each(SEEDS)(
  'changes from several devices never undo each other on a faulty connection (seed %i)',
  async seed => {
    // A choice gets an entry at its first change, so the check skips those that the walk hasn't
    // touched.
    const possible: Possible = new Map();
    const choices = await openChoices();
    const serverId = porch.split('/').at(-1) ?? '';
    // Shared by `change` and `make`, so no number is used twice in a test, not even for different
    // choices.
    let count = 0;
    // Changes to one choice run one after the other, in the order in which they were requested.
    // Different choices may overlap unless they bring the same queue.
    const queues = new Map(
      Object.entries(choices).map(([name, { enqueue }]) => [name, enqueue ?? createQueue()]),
    );

    function change(name: string): Promise<void> | undefined {
      const choice = choices[name];
      count += 1;
      const value = choice?.value(count);
      return queues.get(name)?.(async () => {
        // Reads the server only for the first change. Later ones start from what is already known
        // to be possible.
        const before = possible.get(name) ?? [await choice?.read()];
        // Added before the write, because a request can succeed without its answer ever arriving.
        // Starting from A, a failed change to B leaves A and B. A change to C makes it A, B and C,
        // and its success leaves only C.
        possible.set(name, [...before, value]);
        try {
          const answer = await choice?.write(value as never);
          // `Person.request` returns an error response instead of throwing, so this turns one into
          // a failure. The `catch` below takes the thrown error, so a refused change widens the
          // possible values and doesn't fail the test.
          expect(answer).not.toMatchObject({
            status: expect.any(Number),
            body: { error: expect.any(String) },
          });
          possible.set(name, [value]);
        } catch {
          // The failed request may still arrive. Wait for it before the next device loads the record.
          await wait(20);
        }
      });
    }

    /** Names of everything that was created at the desk. After a lost response, it may exist all the same. */
    const made: string[] = [];
    // The name is noted only once `create` has resolved. From then on, the check insists that the
    // server has it.
    async function make(create: (name: string) => Promise<unknown>): Promise<void> {
      count += 1;
      const name = `made ${count}`;
      await create(name);
      made.push(name);
    }

    await runRandomWalk({
      seed,
      rests: 3,
      stepsToRest: 40,
      steps: {
        ...Object.fromEntries(Object.keys(choices).map(name => [name, () => change(name)])),
        makeServer: () => make(name => desk.useServers.getState().create(name, '#3f8f6a')),
        makeChannel: () => make(name => desk.createChannel(serverId, { name, type: 'Text' })),
        makeEvent: () => make(name => desk.createEvent(serverId, { ...EVENT, name })),
        makeIdea: () => make(name => desk.createIdea(name, '', [])),
        hang: () => connection.hang(),
        loseAnswers: () => connection.loseAnswers(),
        cut: () => connection.cut(),
        mend: () => connection.mend(),
        // The same step under a second name, so repairing has two entries among the steps while
        // each kind of fault has one.
        mendAgain: () => connection.mend(),
        // Draws a new delay at each call, from the walk's own random source so that it depends on
        // the seed.
        delay: random => connection.delayBy(() => random() * 20),
      },
      mend() {
        connection.mend();
        // Browsers fire this event when the network returns. Nothing else here would tell the page
        // that the connection works again.
        window.dispatchEvent(new Event('online'));
      },
      // The desk catches up in its own time after the repair, so a failed comparison is tried
      // again until it passes or `waitFor` gives up.
      check: () => vi.waitFor(check, { interval: 100 }),
    });

    async function check(): Promise<void> {
      // After a confirmed change only one value is accepted, so a device that put back an older
      // one is caught here. The name tells which choice failed.
      for (const [name, values] of possible) expect(values, name).toContainEqual(await choices[name]?.read());

      const { byServer } = desk.useServerLists.getState();
      // The results are taken by position, so the names on the left must stay in the order of the
      // paths.
      const [servers, channels, roles, members, events, ideas] = await Promise.all(
        [
          '/api/servers',
          `${porch}/channels`,
          `${porch}/roles`,
          `${porch}/members`,
          `${porch}/events`,
          '/api/suggestions',
        ].map(path => get(path)),
      );
      expect(desk.useServers.getState().servers).toEqual(servers);
      // The entry may hold more than these three lists, but each list must match in full,
      // including its length and order.
      expect(byServer[serverId]).toMatchObject({ channels, roles, members });
      expect(desk.events.now()).toEqual(events);
      expect(desk.ideas.now()?.items).toEqual(ideas.items);
      expect(desk.blocks.now()).toEqual(await get('/api/blocks'));
      expect(desk.useAuth.getState().user).toEqual(await get('/api/me'));

      const names = [...servers, ...channels, ...events].map(({ name }) => name);
      const titles = ideas.items.map(({ title }: Suggestion) => title);
      // Only requires that nothing confirmed is missing. Extra names are fine, such as those of
      // the records from the setup or of creations whose answer was lost.
      expect([...names, ...titles]).toEqual(expect.arrayContaining(made));
    }
  },
);
