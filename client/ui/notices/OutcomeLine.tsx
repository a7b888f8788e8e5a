type OutcomeLineProps = {
  readonly text: string;
  readonly isError?: boolean;
};

/** The result of the last action, as a line below its button. */
export const OutcomeLine = ({ text, isError }: OutcomeLineProps) => (
  <p className={isError ? 'hint error' : 'hint ok'} role={isError ? 'alert' : 'status'}>
    {text}
  </p>
);
