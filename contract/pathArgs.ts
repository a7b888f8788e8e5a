/** Arguments for endpoints that only need the id in their path. */
export const serverPath = (serverId: string) => ({ path: { serverId } });
export const channelPath = (channelId: string) => ({ path: { channelId } });
export const conversationPath = (conversationId: string) => ({ path: { conversationId } });
export const userPath = (userId: string) => ({ path: { userId } });
/** For dens, which are identified by the user id of their owner. */
export const ownerPath = (ownerId: string) => ({ path: { ownerId } });
