/** Who is here, and what they are doing: the lists and maps the chat hub sends whole on every new connection. */

export type PresenceStatus = 'online' | 'idle' | 'dnd' | 'offline';

/** User id → the game or app that user shares. */
export type ActivityMap = Readonly<Record<string, string>>;
