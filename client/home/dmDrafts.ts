/** Conversation id → what is half written there. It lasts as long as the page. */
export const dmDrafts = new Map<string, string>();
