import { PersonStanding } from 'lucide-react';
import { useEffect, useState } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { useEditor } from '../editing/editorContext.ts';
import { getFinishedPicture, type PictureJob } from '../editing/pictureQueue.ts';
import styles from './choices.module.css';

type ThumbnailProps = {
  picture: PictureJob;
  /** Placeholder until the first picture is ready. */
  icon?: typeof PersonStanding;
  className?: string | false;
};

/** Shows the previous picture while a new one is drawn. */
export function Thumbnail({ picture, icon: Icon = PersonStanding, className }: ThumbnailProps) {
  const { pictures } = useEditor();
  const { key } = picture;
  const [last, setLast] = useState<string>();
  const finished = getFinishedPicture(picture);
  // biome-ignore lint/correctness/useExhaustiveDependencies: pictures of one key are the same
  useEffect(() => {
    if (finished) setLast(finished);
    else return pictures?.request(picture, setLast);
  }, [pictures, key]);

  const url = finished ?? last;
  return (
    <span className={joinClasses(styles.picture, !finished && styles.waiting, className)}>
      {url ? <img src={url} alt="" draggable={false} /> : <Icon />}
    </span>
  );
}
