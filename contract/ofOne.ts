/** The arguments of endpoints that need nothing but the id in their path. */
export const ofServer = (serverId: string) => ({ path: { serverId } });
export const ofChannel = (channelId: string) => ({ path: { channelId } });
export const ofConversation = (conversationId: string) => ({ path: { conversationId } });
export const ofUser = (userId: string) => ({ path: { userId } });
/** Of a den. */
export const ofOwner = (ownerId: string) => ({ path: { ownerId } });
