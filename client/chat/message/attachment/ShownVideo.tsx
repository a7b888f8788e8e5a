/*
 * Frames the lazily loaded video player in the shared shot and video styles. Unlike Attachment, it
 * passes no onUnplayable, so playback failures aren't counted here.
 */
import { lazyComponent } from '#core/lazyComponent.ts';
import { classes } from '#ui/classes.ts';
import styles from './attachment.module.css';

const ChatVideoPlayer = lazyComponent(() => import('../../players/ChatVideoPlayer.tsx'));

interface ShownVideoProps {
  readonly url: string;
  readonly name: string;
  readonly alt: string;
}

export const ShownVideo = ({ url, name, alt }: ShownVideoProps) => (
  <div className={classes('shot', styles.video)}>
    <ChatVideoPlayer src={url} name={name} alt={alt} />
  </div>
);
