/*
 * Declares the calls that list bots, add them to servers or remove them, and switch a server's
 * alerts about free games. One request returns the bots together with the servers, and the changes
 * then refer to both by id.
 */
import { del, get, post, put } from '../endpoint.ts';
import { TEXTS } from '../model.ts';
import { serverPath } from '../pathArgs.ts';
import { PERSON, type PublicUser } from '../people/session.ts';
import { SERVER, type Server } from './servers.ts';

export type BotInfo = Pick<
  PublicUser,
  'id' | 'userName' | 'displayName' | 'avatarUrl' | 'accentColor' | 'badgeText' | 'badgeColor'
> & {
  readonly description: string;
  /**
   * The types don't guarantee an entry in `BotOverview.servers` for each id, so a lookup can find
   * nothing.
   */
  readonly inServerIds: readonly string[];
};

export type BotServer = Pick<Server, 'id' | 'name' | 'iconUrl' | 'iconColor'> & {
  /** True if the user can add and remove bots in this server. */
  readonly canManage: boolean;
};

export type BotOverview = { readonly bots: readonly BotInfo[]; readonly servers: readonly BotServer[] };

/** A store whose free games the user can be notified about. */
export type StoreAlert = {
  /**
   * Identifies the store in the path of `setBotAlertRole`.
   */
  readonly source: string;
  readonly name: string;
  readonly color: string | null;
  readonly subscribed: boolean;
};

/**
 * Adding and removing share this path and differ only in the HTTP method. Both ids are strings, so
 * swapped arguments still compile.
 */
const botServerPath = (botId: string, serverId: string) => ({ path: { botId, serverId } });

export const botEndpoints = {
  bots: get('/api/bots').answers<BotOverview>({
    bots: [{ ...PERSON, inServerIds: TEXTS }],
    servers: [SERVER],
  }),
  addBotToServer: post('/api/bots/{botId}/servers/{serverId}', botServerPath),
  removeBotFromServer: del('/api/bots/{botId}/servers/{serverId}', botServerPath),
  botAlertRoles: get('/api/bots/servers/{serverId}/free-games/alerts', serverPath).answers<
    readonly StoreAlert[]
  >([{ source: 'text', name: 'name', color: 'color' }]),
  setBotAlertRole: put(
    '/api/bots/servers/{serverId}/free-games/alerts/{source}',
    (serverId: string, source: string, subscribed: boolean) => ({
      path: { serverId, source },
      body: { subscribed },
    }),
  ),
};
