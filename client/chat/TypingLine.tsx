import { TypingDots } from '#ui/marks/LiveSigns.tsx';

/** Who is writing. The line is always there, so that nothing moves when somebody begins. */
export const TypingLine = ({ names }: { readonly names: readonly string[] }) => (
  <div className="typing" role="status">
    {names.length > 0 && (
      <>
        <TypingDots />
        <span className="cut">
          {names.join(' and ')} {names.length === 1 ? 'is' : 'are'} typing
        </span>
      </>
    )}
  </div>
);
