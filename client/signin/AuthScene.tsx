/*
 * Draws a decorative picture with its caption on one side of the sign-in card. The side picks both
 * the content and the style class, and motion and loading are passed to the stylesheet as data
 * attributes.
 */
import { useState } from 'react';
import listener from './listener.webp';
import styles from './signin.module.css';
import texter from './texter.webp';

const SCENES = {
  left: { caption: 'TUNE IN.', picture: listener },
  right: { caption: 'STAY CONNECTED.', picture: texter },
};

type AuthSceneProps = {
  side: keyof typeof SCENES;
  isMoving: boolean;
};

/** A picture of a person beside the sign-in card. */
export function AuthScene({ side, isMoving }: AuthSceneProps) {
  const { caption, picture } = SCENES[side];
  // Starts false and turns true once the picture has arrived, so the styles can tell the two
  // states apart.
  const [isLoaded, setIsLoaded] = useState(false);
  return (
    <figure className={`${styles.scene} ${styles[side]}`} aria-hidden="true" data-moving={isMoving}>
      <figcaption className="heading">{caption}</figcaption>
      <img
        src={picture}
        alt=""
        width="330"
        height="454"
        draggable={false}
        fetchPriority="low"
        data-loaded={isLoaded}
        onLoad={() => setIsLoaded(true)}
      />
    </figure>
  );
}
