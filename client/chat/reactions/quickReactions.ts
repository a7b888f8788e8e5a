/** The reactions that a message offers without opening the picker. */
export const QUICK_REACTIONS: readonly string[] = ['👍', '❤️', '😂', '🎉', '😮', '😢', '🔥'];
