import { Check, CircleAlert } from 'lucide-react';
import { Banner } from './Banner.tsx';

type OutcomeProps = {
  readonly text: string;
  readonly isError?: boolean;
};

/** How the last action went, at the end of a dialog and in sight wherever one is in it. */
export const Outcome = ({ text, isError }: OutcomeProps) => (
  <Banner
    level={isError ? 'error' : undefined}
    className="outcome"
    icon={isError ? <CircleAlert /> : <Check />}
  >
    {text}
  </Banner>
);
