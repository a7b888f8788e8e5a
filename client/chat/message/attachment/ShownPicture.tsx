/*
 * Shows a picture as a button that opens the photoViewer dialog, with a context menu for the same
 * url and name. Picture gets no onUnknownFormat here, so a failed load skips the server check and
 * leaves a placeholder until a reconnect.
 */
import { openDialog } from '#core/navigation/screens.ts';
import { classes } from '#ui/classes.ts';
import { useImageContextMenu } from '../../photo/useImageContextMenu.tsx';
import styles from './attachment.module.css';
import { Picture } from './Picture.tsx';

interface ShownPictureProps {
  readonly url: string;
  readonly name: string;
  readonly alt: string;
  /** Media type. */
  readonly type: string;
}

export function ShownPicture({ url, name, alt, type }: ShownPictureProps) {
  const { onContextMenu, menu } = useImageContextMenu();
  return (
    <>
      <button
        type="button"
        className={classes('shot', styles.picture)}
        title={name}
        onClick={() => openDialog('photoViewer', { url, name })}
        onContextMenu={onContextMenu(url, name)}
      >
        <Picture url={url} alt={alt} type={type} />
      </button>
      {menu}
    </>
  );
}
