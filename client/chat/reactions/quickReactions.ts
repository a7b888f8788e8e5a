/** What one reacts with without opening the picker: all of them in a 3D room, the first four at a message. */
export const QUICK_REACTIONS: readonly string[] = ['👍', '❤️', '😂', '🎉', '😮', '😢', '🔥'];
