import { formatCount } from '#core/text/format.ts';
import { greetingFor } from '../greetings.ts';
import { MASCOT_TIPS } from '../mascot.ts';

/** Facts that the mascot can talk about. */
export type HeroContext = {
  /** Undefined until it is loaded. */
  readonly onlineFriends: number | undefined;
  /** The busiest voice channel that the user is not in. */
  readonly room?: {
    readonly server: string;
    readonly channel: string;
    /** Name of the 3D room of the voice channel. */
    readonly theme: string | undefined;
    readonly count: number;
  };
  /** The first conversation with unread messages. */
  readonly dm?: { readonly from: string; readonly count: number };
  /** People in the user's own room: the name of one of them, and their number. */
  readonly visitors?: { readonly name: string; readonly count: number };
  /** A friend who has just redecorated their room. */
  readonly highlight?: { readonly name: string };
};

type BubbleLine = {
  readonly id: 'dm' | 'room' | 'visitors' | 'highlight' | 'greet' | 'friends' | 'tip';
  readonly text: string;
  /** Action of the button in the bubble. */
  readonly action?: 'dm' | 'join' | 'room';
};

type BubbleFacts = HeroContext & { readonly hour: number; readonly name: string };

function getFriendsLine(online: number | undefined): BubbleLine | undefined {
  if (online === undefined) return undefined;
  if (online === 0) return { id: 'friends', text: 'No friends online yet. Invite someone? 💌' };
  return { id: 'friends', text: `${formatCount(online, 'friend is', 'friends are')} online 🟢` };
}

/** Returns the mascot's lines in order, news first. `tip` is the index of the tip to include. */
export function homeBubbleLines(facts: BubbleFacts, tip: number): readonly BubbleLine[] {
  const { dm, room, visitors, highlight, onlineFriends, hour, name } = facts;
  const lines: (BubbleLine | undefined)[] = [
    dm && {
      id: 'dm',
      text: `${dm.from} sent you ${dm.count === 1 ? 'a message' : `${dm.count} messages`} 💬`,
      action: 'dm',
    },
    room && {
      id: 'room',
      text: `${room.server} has ${formatCount(room.count, 'person', 'people')} in ${room.theme ?? room.channel}. Join them?`,
      action: 'join',
    },
    visitors && {
      id: 'visitors',
      text: `${visitors.name}${visitors.count === 1 ? ' is' : ` and ${visitors.count - 1} more are`} in your room 🏡`,
      action: 'room',
    },
    highlight && { id: 'highlight', text: `${highlight.name} just redecorated their room 🛋️` },
    { id: 'greet', text: `${greetingFor(hour)}, ${name}!` },
    getFriendsLine(onlineFriends),
    { id: 'tip', text: MASCOT_TIPS[tip % MASCOT_TIPS.length] ?? '' },
  ];
  return lines.filter(line => line !== undefined);
}
