import { Clapperboard, Dices, Flame, House, type LucideIcon, Moon, Sofa, Volume2 } from 'lucide-react';
import type { RoomTheme } from '#contract/places/servers.ts';

/** The sign of a voice channel: what its 3D room is like. */
export const ROOM_ICONS: Readonly<Record<RoomTheme, LucideIcon>> = {
  None: Volume2,
  Lounge: Sofa,
  NightLounge: Moon,
  Campfire: Flame,
  GameRoom: Dices,
  Cinema: Clapperboard,
  Den: House,
};
