import type { OwnProfileExtras } from '#contract/people/profiles.ts';
import { nowLineText } from '#core/people/nowText.ts';

type NowLineProps = {
  extras: Pick<OwnProfileExtras, 'nowType' | 'nowText'> | null;
};

/** What a person has written about what they are doing now. Renders nothing if they haven't. */
export function NowLine({ extras }: NowLineProps) {
  const text = extras && nowLineText(extras.nowType, extras.nowText);
  return text && <p>{text}</p>;
}
