import { type PointerEvent, useRef } from 'react';
import type { User } from '#contract/people/session.ts';
import { clock, formatCount } from '#core/text/format.ts';
import { useClock } from '#core/time/useClock.ts';
import { Button } from '#ui/controls/Button.tsx';
import { greetingFor, timeOfDay } from '../greetings.ts';
import type { HeroContext } from './bubbleLines.ts';
import styles from './hero.module.css';
import { Mascot } from './Mascot.tsx';
import { Sky } from './Sky.tsx';

type HomeHeroProps = {
  user: User;
  /** Number of days in a row on which the user opened the app. */
  streak: number;
  context: HeroContext;
  /** The callbacks below are undefined while their actions aren't possible. */
  onOpenCharacter?(): void;
  onOpenRoom?(): void;
  onJoinRoom?(): void;
  onOpenDm?(): void;
};

const date = new Intl.DateTimeFormat(undefined, { weekday: 'long', month: 'long', day: 'numeric' });

/** A sky that matches the time of day, a greeting, and the user's own character, which announces what is new. */
export function HomeHero({ user, streak, context, onOpenRoom, ...actions }: HomeHeroProps) {
  const hero = useRef<HTMLElement>(null);
  const now = useClock();
  const hour = now.getHours();

  // Moves the layers of the sky for a parallax effect. Both values go from -1 to 1.
  const moveLayers = (x: number, y: number) => {
    hero.current?.style.setProperty('--mx', x.toFixed(3));
    hero.current?.style.setProperty('--my', y.toFixed(3));
  };
  const followPointer = ({ clientX, clientY }: PointerEvent) => {
    const box = hero.current?.getBoundingClientRect();
    if (!box) return;
    moveLayers(((clientX - box.left) / box.width) * 2 - 1, ((clientY - box.top) / box.height) * 2 - 1);
  };
  return (
    <section
      ref={hero}
      className={styles.hero}
      aria-label="Welcome"
      data-sky={timeOfDay(hour)}
      onPointerMove={followPointer}
      onPointerLeave={() => moveLayers(0, 0)}
    >
      <Sky hour={hour} />
      <div className={styles.text}>
        <p className={styles.clock}>
          <span>{clock.format(now)}</span> <span>{date.format(now)}</span>{' '}
          {streak > 0 && (
            <b title="Days in a row you opened Quorvel" data-testid="hub-streak">
              🔥 {formatCount(streak, 'day')}
            </b>
          )}
        </p>
        <h1 className="heading" data-testid="home-hub-greeting">
          {greetingFor(hour)}, {user.displayName} <span className={styles.wave}>👋</span>
        </h1>
        <p>Here's what's happening across Quorvel right now.</p>
        {onOpenRoom && (
          <Button kind="primary" size="large" data-testid="hero-my-room" onClick={onOpenRoom}>
            🏡 Visit My Room
          </Button>
        )}
      </div>
      <Mascot user={user} context={context} hour={hour} onOpenRoom={onOpenRoom} {...actions} />
    </section>
  );
}
