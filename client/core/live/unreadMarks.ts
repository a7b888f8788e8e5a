import { ignoreFailure } from '../async.ts';
import { oneAtATime } from './oneAtATime.ts';

/** Unread messages by channel or conversation. */
export type UnreadByPlace = Readonly<Record<string, number>>;

export const withUnread = (unread: UnreadByPlace, placeId: string, count: number): UnreadByPlace =>
  (unread[placeId] ?? 0) === count ? unread : { ...unread, [placeId]: count };

/** Remembers when something was read here, or arrived: what the server had counted before that is out of date. */
export function unreadMarks(tellServer: (placeId: string) => Promise<void>) {
  const readAt = new Map<string, number>();
  const arrivedAt = new Map<string, number>();
  // A place that is on screen is read again with every message.
  const report = oneAtATime(placeId => ignoreFailure(tellServer(placeId), 'the next mark tells the server'));

  return {
    read(placeId: string): Promise<void> {
      readAt.set(placeId, Date.now());
      return report(placeId);
    },
    forgetRead: (placeId: string) => readAt.delete(placeId),
    arrived: (placeId: string) => arrivedAt.set(placeId, Date.now()),

    /** The server's counts, put right by what happened here since they were asked for. */
    correct(counted: UnreadByPlace, here: UnreadByPlace, askedAt: number): UnreadByPlace {
      const isSince = ([, time]: [string, number]) => time >= askedAt;
      const correct = { ...counted };
      for (const [placeId] of [...readAt].filter(isSince)) delete correct[placeId];
      for (const [placeId] of [...arrivedAt].filter(isSince)) {
        correct[placeId] = Math.max(correct[placeId] ?? 0, here[placeId] ?? 0);
      }
      return correct;
    },
  };
}
