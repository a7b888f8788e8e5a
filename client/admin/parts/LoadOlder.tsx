import { ActionButton } from './ActionButton.tsx';
import styles from './parts.module.css';

type LoadOlderProps = { readonly when: boolean | undefined; onLoad(): Promise<void> };

/** Button below a list for loading older entries. Hidden if there are none. */
export const LoadOlder = ({ when, onLoad }: LoadOlderProps) =>
  when && <ActionButton className={styles.older} label="Load older" act={onLoad} />;
