/*
 * Shows a small floating card beside an element, with the live picture of someone's shared screen
 * if there is one to show. Pressing the watch button leaves a request in the voice store and
 * navigates to the channel, where the stage picks the request up once the tile exists.
 */
import { Monitor } from 'lucide-react';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Anchored } from '#ui/layers/Anchored.tsx';
import { keepInView, type Placement } from '#ui/layers/placement.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { StreamVideo } from '../stage/StreamVideo.tsx';
import { useVoice } from '../stores/voice.ts';
import styles from './streamPreview.module.css';

type StreamPreviewProps = {
  at: Element;
  channelId: string;
  userId: string;
  name: string;
  onClose(): void;
};

/**
 * Starts 10 px right of the anchor and 20 px above its top, so an anchor with right 200 and top
 * 100 gives x 210 and y 80 before the layer is fitted into the view.
 */
const BESIDE: Placement = ({ right, top }, layer, view) =>
  keepInView({ x: right + 10, y: top - 20 }, layer, view);

/** A preview of the screen that someone is sharing in a voice channel. */
export default function StreamPreview({ at, channelId, userId, name, onClose }: StreamPreviewProps) {
  const isSelf = useAuth(state => state.user?.id === userId);
  const isHidden = useSettings(({ hiddenVideoUsers }) => hiddenVideoUsers.includes(userId));
  // The user's own screen is kept separately from the streams received from others.
  const stream = useVoice(voice => (isSelf ? voice.selfScreen : voice.screenStreamForUser(userId)));
  const watch = () => {
    // Stored before navigating, so the request is already waiting when the channel's screen
    // appears.
    useVoice.getState().requestWatch(channelId, userId);
    useNavigation.getState().showChannel(channelId);
    onClose();
  };
  return (
    <Anchored at={at} placement={BESIDE} className={`float ${styles.preview}`}>
      <header>
        <b className="heading grow">Streaming Now</b>
        <Tag kind="live">LIVE</Tag>
      </header>
      <div className={styles.picture}>
        {stream && !isHidden ? (
          <StreamVideo stream={stream} remote={!isSelf} />
        ) : (
          <>
            <Monitor />
            {name} is sharing their screen
          </>
        )}
      </div>
      {!isHidden && (
        <Button kind="warm" block onClick={watch}>
          <Monitor /> Watch Stream
        </Button>
      )}
    </Anchored>
  );
}
