import { ArrowUpRight } from 'lucide-react';
import type { ReactNode } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import styles from './hangingOut.module.css';

type PersonOnStageProps = {
  person: ServerMember;
  onClick(): void;
  onFocus?(): void;
  /** Shown above the name. */
  children?: ReactNode;
};

/** The name of someone on the stage. A click opens their profile. */
export function PersonOnStage({ person: { displayName }, children, ...on }: PersonOnStageProps) {
  const label = `View ${displayName}'s profile`;
  return (
    <button type="button" aria-label={label} title={label} {...on}>
      {children}
      <span className={styles.name}>
        <span className="truncate">{displayName}</span>
        <ArrowUpRight className="icon-tiny" />
      </span>
    </button>
  );
}
