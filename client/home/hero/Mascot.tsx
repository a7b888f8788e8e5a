/*
 * Draws the user's character next to a bubble of rotating lines, and makes it move or speak on
 * clicks, after idle pauses and on reactions sent through `setMascotReaction`. The avatar stands
 * in until `LiveCharacter` reports a figure through `setFigure`. Movements go through `emote`,
 * while text goes through `useSpeech`, whose speech replaces the bubble's current line until its
 * timer ends. The hover state lives in `Mascot` because it stops both the rotation of the lines
 * and the idle moves. Pending timers are cleared on unmount.
 */
import { Shirt } from 'lucide-react';
import { type RefObject, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { CharacterPreview } from '#characters/preview/characterPreview.ts';
import type { EmoteId } from '#contract/loungeHub.ts';
import type { User } from '#contract/people/session.ts';
import { nextFrame } from '#core/async.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { conversations } from '#core/messages/conversations.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { IDLE_EMOTES, MASCOT_EMOTES, setMascotReaction } from '../mascot.ts';
import { type HeroContext, homeBubbleLines } from './bubbleLines.ts';
import { createClickCounter } from './clickCounter.ts';
import { emoteBurst } from './emoteBurst.ts';
import styles from './hero.module.css';

const LiveCharacter = lazyComponent(() => import('./LiveCharacter.tsx'), 'next');

const LINE_MS = 6_000;
const REACTION_MS = 5_000;
const SECRET_MS = 4_000;
const GLANCE_MS = 1_500;

/**
 * Gives undefined for an empty list, which is why the callers have a fallback.
 */
const pickOne = <Item,>(items: readonly Item[]): Item | undefined =>
  items[Math.floor(Math.random() * items.length)];

type MascotProps = {
  user: User;
  context: HeroContext;
  hour: number;
  onOpenCharacter?(): void;
  onOpenRoom?(): void;
  onJoinRoom?(): void;
  onOpenDm?(): void;
};

export function Mascot({ user, context, hour, onOpenCharacter, ...handlers }: MascotProps) {
  const stage = useRef<HTMLDivElement>(null);
  const [isHovered, setIsHovered] = useState(false);
  const { speech, announced, say } = useSpeech();
  const [figure, setFigure] = useState<CharacterPreview | null>(null);
  // Wait for the conversations: the 3D models are large, and would delay them on a slow connection.
  const areConversationsThere = conversations.store(({ data }) => data !== undefined);
  // Starts as true if the conversations are already loaded, so that the figure isn't held back for
  // another frame. It is not set back to false afterwards.
  const [isFigureNext, setIsFigureNext] = useState(areConversationsThere);
  useEffect(() => {
    if (areConversationsThere) void nextFrame().then(() => setIsFigureNext(true));
  }, [areConversationsThere]);
  // Without a figure the stage still bounces, so the plain avatar reacts too. With reduced motion
  // nothing moves, but a text passed to `react` is still said.
  const emote = (name: EmoteId) => {
    if (isReducedMotion()) return;
    figure?.emote(name);
    bounce(stage);
  };

  // The effect below registers its callback once. As an effect event, `react` still sees the
  // current `figure` instead of the null from the first render.
  const react = useEffectEvent((name: EmoteId, text?: string) => {
    emote(name);
    if (text) say(text, REACTION_MS, true);
  });
  useEffect(() => {
    setMascotReaction((name, text) => react(name, text));
    return () => setMascotReaction(null);
  }, []);

  const glance = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(glance.current), []);
  const idle = useEffectEvent(() => {
    // Skips this turn only. The loop in `wait` goes on and tries again after the next pause.
    if (document.hidden || isHovered || isReducedMotion()) return;
    const name = pickOne(IDLE_EMOTES) ?? 'look';
    // 'look' is not played as an emote: the figure turns its head to a random side and looks ahead
    // again after `GLANCE_MS`.
    if (name !== 'look') return emote(name);
    figure?.lookAt(Math.random() < 0.5 ? -0.9 : 0.9, 0.3);
    clearTimeout(glance.current);
    glance.current = setTimeout(() => figure?.lookAt(0, 0), GLANCE_MS);
  });
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    // Plans one move at a time, so that each pause gets its own random length of 8 to 12 seconds.
    // `timer` is replaced on every round, which lets the cleanup stop the pending one and with it
    // the whole chain.
    const wait = () => {
      const ms = 8_000 + 4_000 * Math.random();
      timer = setTimeout(() => {
        idle();
        wait();
      }, ms);
    };
    wait();
    return () => clearTimeout(timer);
  }, []);

  // React calls `createClickCounter` as the initialiser, so the state is the counting function
  // itself, and its list of click times survives renders.
  const [countClick] = useState(createClickCounter);
  const secretMoves = useRef<readonly ReturnType<typeof setTimeout>[]>([]);
  useEffect(() => () => secretMoves.current.forEach(clearTimeout), []);
  const burst = (name: EmoteId) => emoteBurst(stage.current, name);
  const play = () => {
    // An ordinary click plays a random emote. The fifth quick one goes on to the secret move
    // below.
    if (!countClick(performance.now())) {
      const name = pickOne(MASCOT_EMOTES) ?? 'wave';
      emote(name);
      return burst(name);
    }
    emote('spin');
    burst('cheer');
    // The timers are kept so that unmounting can cancel the moves that haven't started. The spin
    // comes at once, the jump after 1 second and the cheer after 1.75 seconds.
    secretMoves.current = [
      setTimeout(emote, 1_000, 'jump'),
      setTimeout(burst, 1_000, 'cheer'),
      setTimeout(emote, 1_750, 'cheer'),
    ];
    say('Woohoo! You found my secret move 🤸', SECRET_MS, false);
  };
  return (
    <>
      <Bubble {...{ user, context, hour, speech, isHovered }} {...handlers} onHover={setIsHovered} />
      <div ref={stage} className={styles.stage}>
        <span className={styles.island} />
        <button
          type="button"
          className={figure ? styles.liveFigure : styles.figure}
          title="Click me!"
          aria-label="Play with your character"
          data-testid="hub-character"
          onClick={play}
          onDoubleClick={() => emote('spin')}
        >
          {!figure && <Avatar {...getAvatarProps(user)} />}
        </button>
        {isFigureNext && <LiveCharacter figure={figure} onChange={setFigure} />}
      </div>
      {onOpenCharacter && (
        <Button
          size="small"
          className={styles.edit}
          aria-label="Open the 3D character customiser"
          onClick={onOpenCharacter}
        >
          <Shirt className="icon-small" />
          Edit character
        </Button>
      )}
      <p className="visually-hidden" aria-live="polite">
        {announced}
      </p>
    </>
  );
}

/**
 * Lets the mascot say something for a moment instead of its usual lines. `announced` is the latest text for screen readers.
 */
function useSpeech() {
  const [speech, setSpeech] = useState<string | null>(null);
  const [announced, setAnnounced] = useState('');
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  // Clearing the previous timer matters: if a text of 5 seconds is replaced after 4, the old timer
  // would otherwise remove the new text 1 second later. `announced` isn't reset with the speech,
  // and stays as it is for texts that are not to be announced.
  const speak = (text: string, ms: number, isAnnounced: boolean) => {
    setSpeech(text);
    if (isAnnounced) setAnnounced(text);
    clearTimeout(timer.current);
    // The null is passed on to `setSpeech`, which brings the usual lines back.
    timer.current = setTimeout(setSpeech, ms, null);
  };
  return { speech, announced, say: speak };
}

function bounce(stage: RefObject<HTMLElement | null>): void {
  stage.current?.animate(
    [
      { transform: 'none' },
      { transform: 'translateY(-10px) scale(.98, 1.03)' },
      { transform: 'translateY(0) scale(1.03, .97)' },
      { transform: 'none' },
    ],
    { duration: 460, easing: 'ease-out' },
  );
}

type BubbleProps = Omit<MascotProps, 'onOpenCharacter'> & {
  speech: string | null;
  isHovered: boolean;
  onHover(isHovered: boolean): void;
};

function Bubble({ user, context, hour, speech, isHovered, onHover, ...handlers }: BubbleProps) {
  // Chosen once per mount. A new number on each render would rebuild the lines and swap the tip
  // while it is being read. `homeBubbleLines` wraps it to the number of tips.
  const [tip] = useState(() => Math.floor(Math.random() * 10));
  const [index, setIndex] = useState(0);
  const lines = useMemo(
    () => homeBubbleLines({ ...context, hour, name: user.displayName }, tip),
    [context, hour, user.displayName, tip],
  );
  // Hovering stops the rotation, so that a button doesn't change under the pointer. Leaving starts
  // a full interval again.
  useEffect(() => {
    if (isHovered) return;
    const timer = setInterval(() => {
      if (!document.hidden) setIndex(shown => shown + 1);
    }, LINE_MS);
    return () => clearInterval(timer);
  }, [isHovered]);

  const line = lines[index % lines.length];
  const text = speech ?? line?.text;
  const actions = {
    join: ['Join', handlers.onJoinRoom],
    room: ['Go', handlers.onOpenRoom],
    dm: ['Open', handlers.onOpenDm],
  } as const;
  // No button while a speech is shown, because the action belongs to the line that the speech
  // covers. `act` is also undefined when the callback for the action is, and that hides the button
  // too.
  const [label, act] = (speech === null && line?.action && actions[line.action]) || [];
  return (
    // Hidden from screen readers: everything in the bubble is also available elsewhere on the page.
    <div
      className={styles.bubble}
      data-testid="hub-bubble"
      aria-hidden="true"
      onPointerEnter={() => onHover(true)}
      onPointerLeave={() => onHover(false)}
    >
      <span key={text}>{text}</span>
      {act && (
        <Button key={label} size="small" tabIndex={-1} onClick={act}>
          {label}
        </Button>
      )}
    </div>
  );
}
