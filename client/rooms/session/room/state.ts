import type { RoomAvatar, RoomChatMessage } from '#contract/loungeHub.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import type {
  ActiveEmote,
  ActiveReaction,
  ActiveTreat,
  ActiveTrick,
  LoungeHub,
  RoomVideo,
} from '../loungeSession.ts';
import type { MotionSample } from '../motion.ts';

/** The data of a room. Only the parts of the session change it. All other code reads it. */
export class RoomState {
  readonly avatars = new Map<string, RoomAvatar>();
  readonly motion = new Map<string, MotionSample[]>();
  readonly motionDelays = new Map<string, number>();
  readonly emotes = new Map<string, ActiveEmote>();
  readonly reactions = new Map<string, ActiveReaction>();
  readonly petFx = new Map<string, ActiveTreat>();
  readonly petTricks = new Map<string, ActiveTrick>();
  readonly petFollows = new Map<string, string | null>();
  readonly tables = new Map<number, TableReplica>();
  layoutVersion = 0;
  messages: readonly RoomChatMessage[] = [];
  chatHistoryComplete = false;
  video: RoomVideo | null = null;
  doors: ReadonlySet<number> | undefined = undefined;
  doorsVersion = 0;
  /** Uses the local clock until the server has sent its time. */
  clockOffset = performance.timeOrigin;
  onTables: () => void = () => undefined;

  constructor(readonly connection: LoungeHub) {}

  get self(): RoomAvatar | undefined {
    return this.avatars.get(this.connection.connectionId ?? '');
  }
}
