type OutcomeLineProps = {
  readonly text: string;
  readonly isError?: boolean;
};

/** How the last action went, as a line below what was pressed. */
export const OutcomeLine = ({ text, isError }: OutcomeLineProps) => (
  <p className={isError ? 'hint error' : 'hint ok'} role={isError ? 'alert' : 'status'}>
    {text}
  </p>
);
