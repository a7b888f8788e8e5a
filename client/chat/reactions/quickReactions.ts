/** Reactions that need no picker: all of them in a 3D room, the first four on a message. */
export const QUICK_REACTIONS: readonly string[] = ['👍', '❤️', '😂', '🎉', '😮', '😢', '🔥'];
