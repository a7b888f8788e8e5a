import type { OwnProfileExtras } from '#contract/people/profiles.ts';
import { nowLineText } from '#core/people/nowLine.ts';

type NowLineProps = {
  extras: Pick<OwnProfileExtras, 'nowType' | 'nowText'> | null;
};

/** What somebody says they are up to; nothing while they say nothing. */
export function NowLine({ extras }: NowLineProps) {
  const text = extras && nowLineText(extras.nowType, extras.nowText);
  return text && <p>{text}</p>;
}
