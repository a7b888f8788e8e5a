import { ActButton } from './ActButton.tsx';
import styles from './parts.module.css';

type LoadOlderProps = { readonly when: boolean | undefined; onLoad(): Promise<void> };

/** Under a list that goes on. */
export const LoadOlder = ({ when, onLoad }: LoadOlderProps) =>
  when && <ActButton className={styles.older} label="Load older" act={onLoad} />;
