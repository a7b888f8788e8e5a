import { House } from 'lucide-react';
import { useInMyRoom } from '#core/people/presence.ts';
import { Tag } from '#ui/marks/Tag.tsx';

/** Beside the name of a friend who is inside their own den. */
export function InMyRoomTag({ userId }: { userId: string }) {
  return (
    useInMyRoom(userId) && (
      <Tag>
        <House className="xs" /> In My Room
      </Tag>
    )
  );
}
