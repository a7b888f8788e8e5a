import { CircleAlert } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../controls/Button.tsx';
import { Banner } from './Banner.tsx';

type FailureProps = {
  readonly text: string;
  /** Text of the retry button. */
  readonly action?: string;
  /** The button shows that it is busy until this promise resolves. */
  onRetry(): Promise<unknown>;
};

/** A loading error with a retry button. */
export function Failure({ text, action = 'Retry', onRetry }: FailureProps) {
  const [isTrying, setIsTrying] = useState(false);
  const retry = async () => {
    setIsTrying(true);
    await onRetry();
    setIsTrying(false);
  };
  return (
    <Banner
      level="error"
      className="failure"
      icon={<CircleAlert />}
      end={
        <Button size="small" busy={isTrying && 'Trying…'} onClick={retry}>
          {action}
        </Button>
      }
    >
      {text}
    </Banner>
  );
}
