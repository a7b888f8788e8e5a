import { House } from 'lucide-react';
import { useInMyRoom } from '#core/people/presence.ts';
import { Tag } from '#ui/marks/Tag.tsx';

/** Beside the name of a friend who is inside their own den. */
export function InMyRoomTag({ userId }: { userId: string }) {
  return (
    useInMyRoom(userId) && (
      <Tag>
        <House className="icon-tiny" /> In My Room
      </Tag>
    )
  );
}
