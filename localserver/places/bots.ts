/*
 * Creates the built-in bots as accounts and lets people add them to servers, remove them, and
 * choose store alerts. A bot is an ordinary account with `isBot` set, so being in a server means
 * being in its `members`, just as for people. `installBots` provides the accounts that the
 * handlers look up by id. Adding and removing need ManageServer, while store alerts are a personal
 * choice that is kept on the account.
 */
import type { botEndpoints } from '#contract/places/bots.ts';
import { flag, record } from '#rules/checks.ts';
import { SYSTEM_BOT_IDS } from '#rules/systemBot.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { addAccount, getAccount } from '../people/directory.ts';
import { MUSIC_BOT_ID } from '../voice/music.ts';
import type { Handlers } from '../web/handlers.ts';
import { endLostAccess } from './lostAccess.ts';
import { getServerFor, getServerToChange, isAllowed } from './membership.ts';
import { addMember } from './servers.ts';

const [FREE_GAMES_ID = ''] = SYSTEM_BOT_IDS;

/** Every installation has these bots. */
const BOTS = [
  {
    id: FREE_GAMES_ID,
    userName: 'free-games',
    displayName: 'Free Games',
    accentColor: '#f2a900',
    description: 'Tells you when a game is free to keep.',
  },
  {
    id: MUSIC_BOT_ID,
    userName: 'dj-bot',
    displayName: 'Quorvel DJ',
    accentColor: '#8a76cf',
    description: 'Plays music in voice channels. Type /music to see how.',
  },
];

const STORES = [
  { source: 'steam', name: 'Steam', color: '#66c0f4' },
  { source: 'epic', name: 'Epic Games', color: '#f5f5f5' },
  { source: 'gog', name: 'GOG', color: '#b15bd6' },
  { source: 'other', name: 'Other stores', color: null },
];

/**
 * The description isn't part of the account. The `bots` handler reads it from BOTS again.
 */
export function installBots(database: Database) {
  for (const { description, ...bot } of BOTS) {
    addAccount(database, {
      ...bot,
      email: '',
      // Signing in as a bot is not possible.
      passwordHash: '',
      isBot: true,
      badgeText: 'BOT',
      badgeColor: bot.accentColor,
    });
  }
}

export const botHandlers = {
  bots({ database, user }) {
    // The list only covers servers the person belongs to, so `inServerIds` doesn't reveal where
    // else a bot is.
    const servers = [...database.servers.values()].filter(({ members }) => members.has(user.id));
    return {
      bots: BOTS.map(({ id, description }) => {
        const { userName, displayName, avatarUrl, accentColor, badgeText, badgeColor } = getAccount(
          database,
          id,
        ).profile;
        const inServerIds = servers.filter(({ members }) => members.has(id)).map(({ info }) => info.id);
        return {
          id,
          userName,
          displayName,
          avatarUrl,
          accentColor,
          badgeText,
          badgeColor,
          description,
          inServerIds,
        };
      }),
      servers: servers.map(server => {
        const { id, name, iconUrl, iconColor } = server.info;
        // This is the same permission that adding and removing a bot require.
        return { id, name, iconUrl, iconColor, canManage: isAllowed(server, user.id, 'ManageServer') };
      }),
    };
  },

  addBotToServer({ database, user, path }) {
    const server = getServerToChange(database, user, path.serverId, 'ManageServer');
    const bot = getAccount(database, path.botId);
    // Without this check, a server manager could add any person's account without their consent.
    if (!bot.profile.isBot) throw new Refusal(400, "That isn't a bot.");
    // A bot that is added again, for example from a second window, keeps its roles.
    if (server.members.has(bot.id)) return;
    addMember(database, server, bot);
    database.hub.sendToPeople(server.members.keys(), 'MembersChanged');
  },

  // Unlike adding, this also succeeds if the bot isn't in the server, because deleting a missing
  // key does nothing.
  removeBotFromServer({ database, user, path }) {
    const server = getServerToChange(database, user, path.serverId, 'ManageServer');
    // Without this check, ManageServer would be enough to remove ordinary members here.
    if (!getAccount(database, path.botId).profile.isBot) throw new Refusal(400, "That isn't a bot.");
    server.members.delete(path.botId);
    // This has to come after the deletion, so that it works with the new list of members.
    endLostAccess(database, server);
    database.hub.sendToPeople(server.members.keys(), 'MembersChanged');
  },

  // The stores are the same everywhere, but each choice applies to one person in one server.
  botAlertRoles({ database, user, path }) {
    getServerFor(database, user, path.serverId);
    return STORES.map(store => ({
      ...store,
      subscribed: user.storeAlerts.has(`${path.serverId}:${store.source}`),
    }));
  },

  setBotAlertRole({ database, user, path, body }) {
    getServerFor(database, user, path.serverId);
    // For example, Steam alerts in server `abc` are stored as `abc:steam`. `botAlertRoles` builds
    // the same key, so both have to change together.
    const alert = `${path.serverId}:${path.source}`;
    if (body(record({ subscribed: flag })).subscribed) user.storeAlerts.add(alert);
    else user.storeAlerts.delete(alert);
  },
} satisfies Handlers<typeof botEndpoints>;
