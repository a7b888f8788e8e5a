/*
 * Shows signal bars that open a popover with details about the connection. The bars and state come
 * from the parent, while the details are read from the talk itself, once at the start and then
 * every second while they are mounted. The same panel can copy the talk's diagnostics.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useCopied } from '#core/page/useCopied.ts';
import { Button } from '#ui/controls/Button.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { SignalBars } from '#ui/marks/LiveSigns.tsx';
import { LINK_STATE_LABELS, type LinkState } from '../linkStates.ts';
import { getTalk } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';
import styles from './controls.module.css';
import { getLinkDetails } from './linkText.ts';

type SignalIndicatorProps = {
  /** Number of signal bars, 0 to 4. */
  bars: number;
  state: LinkState;
  talkKind: TalkKind;
  /** The link to show details about. Defaults to the first one. */
  connectionId?: string;
};

/** Shows how good the connection to the others is. Pressing it opens the details. */
export function SignalIndicator({ bars, state, ...details }: SignalIndicatorProps) {
  const label = `Connection: ${LINK_STATE_LABELS[state]}`;
  return (
    <OpenerButton
      label={`${label}. Show details`}
      data-tip={label}
      panel={(at, close) => (
        <Popover at={at} label="Connection details" onClose={close}>
          <Details title={LINK_STATE_LABELS[state]} {...details} />
        </Popover>
      )}
    >
      <SignalBars lit={bars} />
    </OpenerButton>
  );
}

const READ_EVERY_MS = 1_000;
const COPIED_MS = 2_000;

type DetailsProps = Pick<SignalIndicatorProps, 'talkKind' | 'connectionId'> & { title: string };

function Details({ title, talkKind, connectionId }: DetailsProps) {
  // Reads the talk anew on each call, so the numbers belong to the talk and link that are current
  // at that moment.
  const getStats = () => getTalk(talkKind).linkStats(connectionId);
  // Passed as a function, so the first render already has numbers and later renders don't read
  // them again.
  const [stats, setStats] = useState(getStats);
  // An effect event sees the latest props, so the interval can keep running when `talkKind` or
  // `connectionId` changes.
  const read = useEffectEvent(() => setStats(getStats()));
  useEffect(() => {
    const reading = setInterval(() => read(), READ_EVERY_MS);
    return () => clearInterval(reading);
  }, []);

  const { isCopied, copy } = useCopied(COPIED_MS);
  return (
    <>
      <h2 className={`heading ${styles.title}`}>{title}</h2>
      <dl className={styles.details}>
        {getLinkDetails(stats).map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <Button size="small" block onClick={() => copy(getTalk(talkKind).diagnostics())}>
        {isCopied ? 'Copied' : 'Copy diagnostics'}
      </Button>
    </>
  );
}
