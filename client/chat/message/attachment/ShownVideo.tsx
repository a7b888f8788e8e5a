import { classes } from '#ui/classes.ts';
import styles from './attachment.module.css';

interface ShownVideoProps {
  readonly url: string;
  readonly name: string;
  readonly alt: string;
}

export const ShownVideo = ({ url, alt }: ShownVideoProps) => (
  // biome-ignore lint/a11y/useMediaCaption: nobody writes captions for a clip sent to friends
  <video className={classes('shot', styles.video)} src={url} aria-label={alt} controls preload="metadata" />
);
