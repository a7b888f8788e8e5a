import { CircleAlert } from 'lucide-react';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import styles from './kit.module.css';

type FailureProps = {
  text: string;
  /** What the button says that tries again. */
  action: string;
  onRetry(): void;
};

/** What could not be loaded, with a way to try again. */
export const Failure = ({ text, action, onRetry }: FailureProps) => (
  <Banner
    level="error"
    className={styles.failure}
    icon={<CircleAlert />}
    end={
      <Button size="small" onClick={onRetry}>
        {action}
      </Button>
    }
  >
    {text}
  </Banner>
);
