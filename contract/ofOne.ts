/** Arguments for endpoints that only need the id in their path. */
export const ofServer = (serverId: string) => ({ path: { serverId } });
export const ofChannel = (channelId: string) => ({ path: { channelId } });
export const ofConversation = (conversationId: string) => ({ path: { conversationId } });
export const ofUser = (userId: string) => ({ path: { userId } });
/** For dens. */
export const ofOwner = (ownerId: string) => ({ path: { ownerId } });
