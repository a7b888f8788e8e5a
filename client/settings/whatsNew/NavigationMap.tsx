/*
 * Draws a fixed guide to where things are in the app, as one card with a row for Home and a row
 * for a server. Both rows go through the same helper, which takes the heading as props and the
 * list of places as children.
 */
import { Clapperboard, Gamepad2, Hash, House, MessageCircle, Server } from 'lucide-react';
import type { ReactNode } from 'react';
import styles from './whatsNew.module.css';

/**
 * The role `img` makes assistive technology read the label in place of the rows, so a change to
 * the rows needs the same change in the label.
 */
export const NavigationMap = () => (
  <div
    className={`card ${styles.map}`}
    role="img"
    aria-label="Navigation guide: the rail chooses Home or a server. Home holds conversations, Games and Watch. Servers hold channels and the Members Lounge."
  >
    <b className="heading">
      <i />A place for everything
    </b>
    <Path icon={<House />} place="Home" text="Your everyday corner">
      <span>
        <MessageCircle className="icon-small" />
        Conversations
      </span>
      <span>
        <Gamepad2 className="icon-small" />
        Games
      </span>
      <span>
        <Clapperboard className="icon-small" />
        Watch
      </span>
    </Path>
    <Path icon={<Server />} place="Your server" text="Your shared space">
      <span>
        <Hash className="icon-small" />
        Channels
      </span>
      <span>
        <Server className="icon-small" />
        Members Lounge
      </span>
    </Path>
    <p>Your artwork and personal touches stay.</p>
  </div>
);

type PathProps = {
  icon: ReactNode;
  place: string;
  text: string;
  children: ReactNode;
};

/**
 * `NavigationMap` can use this although it is declared later, because it is read only at render,
 * when the module has finished loading.
 */
const Path = ({ icon, place, text, children }: PathProps) => (
  <div className={styles.path}>
    <div>
      {icon}
      <span>
        <b>{place}</b>
        <small>{text}</small>
      </span>
    </div>
    <div>{children}</div>
  </div>
);
