/*
 * Keeps the chat of a room in memory on the room object: sending, paging back, deleting and read
 * receipts. Messages are added at the end with rising ids, which lets chatPage take the newest
 * ones from the end of the list. Each stored message carries a set of the people who saw it, and
 * that set is left out whenever messages are sent to clients.
 */
import { filled, list, number } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import { getAccount } from '../people/directory.ts';
import { getVisit, requirePermissionInRoom, roomMethod } from './methods.ts';
import type { Room } from './room.ts';

/**
 * With ids 1 to 120, the first page holds 71 to 120, and asking for messages before 71 gives 21 to
 * 70.
 */
const PAGE = 50;

/** Returns the newest messages, or the newest ones before this id. */
export const chatPage = ({ messages }: Room, beforeId = Number.POSITIVE_INFINITY) =>
  messages
    .filter(({ id }) => id < beforeId)
    .slice(-PAGE)
    .map(({ seenBy, ...message }) => message);

const idsCheck = list(number, 100);

export const chatMethods = {
  SendChat: roomMethod([filled(500, 'Write something first.')], (caller, content) => {
    requirePermissionInRoom(caller, 'SendMessages');
    const { room } = getVisit(caller);
    // Counts up on its own instead of using the length of the list, so ids are never reused: after
    // 1, 2 and 3, deleting 3 still makes the next one 4.
    room.newestMessageId += 1;
    const message = {
      id: room.newestMessageId,
      userId: caller.user.id,
      content,
      sentAt: new Date().toISOString(),
    };
    room.messages.push({ ...message, seenBy: new Set() });
    caller.database.lounge.sendToRoom(room.id, 'RoomChat', message);
  }),

  GetRoomChatHistory: roomMethod([number], (caller, beforeId) => chatPage(getVisit(caller).room, beforeId)),

  DeleteRoomChat: roomMethod([number], (caller, id) => {
    const { room } = getVisit(caller);
    const index = room.messages.findIndex(message => message.id === id);
    if (index < 0) throw new Refusal(404, 'That message has already been deleted.');
    // Only the author can delete a message. Not even the owner of a den is exempt.
    if (room.messages[index]?.userId !== caller.user.id)
      throw new Refusal(403, 'You can only delete your own messages.');
    room.messages.splice(index, 1);
    caller.database.lounge.sendToRoom(room.id, 'RoomChatDeleted', id);
  }),

  GetRoomReceipts: roomMethod([idsCheck], (caller, ids) =>
    getVisit(caller)
      .room.messages.filter(({ id }) => ids.includes(id))
      .flatMap(({ id: messageId, seenBy }) =>
        [...seenBy].map(userId => ({
          messageId,
          userId,
          displayName: getAccount(caller.database, userId).profile.displayName,
        })),
      ),
  ),

  MarkRoomMessagesSeen: roomMethod([idsCheck], (caller, ids) => {
    for (const { id, userId, seenBy } of getVisit(caller).room.messages) {
      // Authors never count as having seen their own message. Marking a message twice adds
      // nothing, and ids that no longer exist are ignored.
      if (ids.includes(id) && userId !== caller.user.id) seenBy.add(caller.user.id);
    }
  }),
};
