import type { LinkPreview } from '#contract/chat/media.ts';
import type { Announcement } from '#contract/installation/announcement.ts';
import type { WatchActivity } from '#contract/people/activity.ts';
import type { StoredDen, StoredDenEntry } from './dens/stored.ts';
import { ChatHub } from './hub/connections.ts';
import { createInstallation } from './installation/installation.ts';
import type { StoredReport, StoredSuggestion } from './installation/stored.ts';
import type { CatalogTitle, StoredGame, StoredWatchLibrary } from './library/stored.ts';
import type {
  StoredConversation,
  StoredMessage,
  StoredReminder,
  StoredSchedule,
  StoredTable,
} from './messages/stored.ts';
import { Outbox } from './outbox.ts';
import type { Account } from './people/accounts.ts';
import { createSignInState } from './people/signInState.ts';
import type { StoredEvent, StoredServer } from './places/stored.ts';
import { RoomHub } from './rooms/room.ts';
import type { StoredMemory } from './rooms/stored.ts';
import type { StoredCall, StoredMusic } from './voice/stored.ts';
import type { StoredFile } from './web/stored.ts';

/** All data of one running server. It is lost when the process ends. */
export class Database {
  readonly accounts = new Map<string, Account>();
  readonly signIn = createSignInState();
  readonly servers = new Map<string, StoredServer>();
  readonly conversations = new Map<string, StoredConversation>();
  /** Channel or conversation id → its messages, oldest first. */
  readonly messages = new Map<string, StoredMessage[]>();
  /** By the path they are served under. */
  readonly files = new Map<string, StoredFile>();
  readonly hub = new ChatHub();
  readonly lounge = new RoomHub();
  /** By the user id of the owner. */
  readonly dens = new Map<string, StoredDen>();
  /** By token. */
  readonly roomLinks = new Map<string, { readonly ownerId: string; readonly expiresAt: number }>();
  /** Photos and notes that people left in 3D rooms, by room. Newest first. */
  readonly memories = new Map<string, readonly StoredMemory[]>();
  readonly denEntries = new Map<string, StoredDenEntry>();
  readonly outbox = new Outbox();
  readonly messageById = new Map<number, StoredMessage>();
  /** By channel id. */
  readonly tables = new Map<string, StoredTable>();
  readonly scheduled = new Map<string, StoredSchedule>();
  readonly reminders = new Map<string, StoredReminder>();
  readonly events = new Map<string, StoredEvent>();
  /** By conversation id. */
  readonly calls = new Map<string, StoredCall>();
  /** By the id of the voice channel, or of the den's owner. */
  readonly music = new Map<string, StoredMusic>();
  /** Newest first. */
  watched: readonly WatchActivity[] = [];
  /** By kind and id, such as `tv:7`. Null if the server has no access to a catalog. */
  watchCatalog: ReadonlyMap<string, CatalogTitle> | null = null;
  /** By user id. */
  readonly watchLibraries = new Map<string, StoredWatchLibrary>();
  /** Games in the store, by name in lower case. Best sellers come first. */
  readonly games = new Map<string, StoredGame>();
  readonly suggestions = new Map<string, StoredSuggestion>();
  readonly reports: StoredReport[] = [];
  announcement: (Announcement & { readonly until: string | null }) | null = null;
  readonly installation = createInstallation();
  /** By the address of the linked page. */
  readonly linkPreviews = new Map<string, LinkPreview>();
  newestMessageId = 0;
  /** Address of the server, for absolute links. */
  origin = '';
}
