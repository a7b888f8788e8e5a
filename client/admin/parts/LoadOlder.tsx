import { Button } from '#ui/controls/Button.tsx';
import styles from './parts.module.css';

type LoadOlderProps = { readonly when: boolean | undefined; readonly busy: boolean; onLoad(): void };

/** Under a list that goes on. */
export const LoadOlder = ({ when, busy, onLoad }: LoadOlderProps) =>
  when && (
    <Button className={styles.older} busy={busy && 'Load older'} onClick={onLoad}>
      Load older
    </Button>
  );
