import { Check, CircleAlert } from 'lucide-react';
import { Banner } from './Banner.tsx';

type OutcomeProps = {
  readonly text: string;
  readonly isError?: boolean;
};

/** The result of the last action. Stays visible at the bottom of a dialog while the content scrolls. */
export const Outcome = ({ text, isError }: OutcomeProps) => (
  <Banner
    level={isError ? 'error' : undefined}
    className="outcome"
    icon={isError ? <CircleAlert /> : <Check />}
  >
    {text}
  </Banner>
);
