import type { People } from '#chat/people.ts';
import { setProximityVolumes } from '#voice/playback/volumes.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { getCurrentDen } from '../../currentDen.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';
import { getNearness, isSimilarNearness, type Nearness } from './nearness.ts';

const CHECK_EVERY_MS = 100;

const NOBODY: Nearness = new Map();

/** Returns the source of a den's music. The music bot has no character, so its sound comes from the record player. */
function getMusicSource({ joinMethod }: LoungeSession, people: People) {
  if (joinMethod !== 'JoinDen') return undefined;
  const from = getCurrentDen().items.find(({ type }) => type === 'recordPlayer');
  if (!from) return undefined;
  const talkers = Object.values(useVoice.getState().peers).map(({ userId }) => userId);
  return { from, by: talkers.filter(userId => people.get(userId)?.isBot !== false) };
}

function updateVoices(channelId: string | null, nearness: Nearness) {
  setProximityVolumes(channelId, nearness);
  const { peers, refreshUserAudio } = useVoice.getState();
  for (const userId of new Set(Object.values(peers).map(peer => peer.userId))) refreshUserAudio(userId);
}

/**
 * Sets each person's volume by their distance in the room. Returns a function that stops the
 * updates and resets the volumes.
 */
export function setVolumeByDistance(session: LoungeSession, people: () => People): () => void {
  let lastNearness = NOBODY;
  const update = () => {
    const { self, avatars, channelId } = session;
    // While offline, `self` is undefined, and the volumes stay as they are.
    if (!self) return;
    const nearness = getNearness({
      self,
      avatars: avatars.values(),
      music: getMusicSource(session, people()),
    });
    if (isSimilarNearness(nearness, lastNearness)) return;
    lastNearness = nearness;
    updateVoices(channelId, nearness);
  };
  const timer = setInterval(update, CHECK_EVERY_MS);
  return () => {
    clearInterval(timer);
    updateVoices(null, NOBODY);
  };
}
