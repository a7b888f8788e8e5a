import { TOLD_HERE_ONLY } from '#core/asking/useAction.ts';
import { ActButton } from './ActButton.tsx';
import styles from './parts.module.css';

type LoadOlderProps = { readonly when: boolean | undefined; onLoad(): Promise<void> };

/** Button below a list that has older entries. */
export const LoadOlder = ({ when, onLoad }: LoadOlderProps) =>
  when && <ActButton className={styles.older} label="Load older" deed={TOLD_HERE_ONLY} act={onLoad} />;
