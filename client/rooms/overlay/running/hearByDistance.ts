import type { People } from '#chat/people.ts';
import { setProximityVolumes } from '#voice/playback/volumes.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { getCurrentDen } from '../../currentDen.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';
import { type Nearness, nearnessFrom, soundsAlike } from './nearness.ts';

const LOOK_EVERY_MS = 100;

const NOBODY: Nearness = new Map();

/** A den's music bot has no avatar: it plays on the record player. */
function musicOf({ joinMethod }: LoungeSession, people: People) {
  if (joinMethod !== 'JoinDen') return undefined;
  const from = getCurrentDen().items.find(({ type }) => type === 'recordPlayer');
  if (!from) return undefined;
  const talkers = Object.values(useVoice.getState().peers).map(({ userId }) => userId);
  return { from, by: talkers.filter(userId => people.get(userId)?.isBot !== false) };
}

function tellVoices(channelId: string | null, nearness: Nearness) {
  setProximityVolumes(channelId, nearness);
  const { peers, refreshUserAudio } = useVoice.getState();
  for (const userId of new Set(Object.values(peers).map(peer => peer.userId))) refreshUserAudio(userId);
}

/** Lets the voices come from where people are. Gives the function that ends it: everybody is near again. */
export function hearByDistance(session: LoungeSession, people: () => People): () => void {
  let heard = NOBODY;
  const look = () => {
    const { self, avatars, channelId } = session;
    // While the connection is away, everybody sounds as they did.
    if (!self) return;
    const nearness = nearnessFrom({ self, avatars: avatars.values(), music: musicOf(session, people()) });
    if (soundsAlike(nearness, heard)) return;
    heard = nearness;
    tellVoices(channelId, nearness);
  };
  const timer = setInterval(look, LOOK_EVERY_MS);
  return () => {
    clearInterval(timer);
    tellVoices(null, NOBODY);
  };
}
