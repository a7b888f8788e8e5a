import { House } from 'lucide-react';
import type { ReactNode } from 'react';
import { useInMyRoom } from '#core/people/presence.ts';
import { Tag } from '#ui/marks/Tag.tsx';

type InMyRoomTagProps = {
  userId: string;
  icon?: ReactNode;
};

/** Shown beside the name of a friend who is in their own den. */
export const InMyRoomTag = ({ userId, icon = <House className="icon-tiny" /> }: InMyRoomTagProps) =>
  useInMyRoom(userId) && <Tag>{icon} In My Room</Tag>;
