import { classes } from '#ui/classes.ts';
import styles from './attachment.module.css';
import { Picture } from './Picture.tsx';

interface ShownPictureProps {
  readonly url: string;
  readonly name: string;
  readonly alt: string;
  /** Media type. */
  readonly type: string;
}

export const ShownPicture = ({ url, alt }: ShownPictureProps) => (
  <a className={classes('shot', styles.picture)} href={url} target="_blank" rel="noopener noreferrer">
    <Picture url={url} alt={alt} />
  </a>
);
