import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { themePalette } from '#core/settings/themes.ts';
import { useMediaQuery } from '#core/widths.ts';

/** Where the sky over the sign-in card begins. */
const SKY = '#1b1438';

/** Lets the bar that the browser or the phone draws above the page continue what is right below it. */
export function BrowserBar() {
  const isPhone = useMediaQuery();
  const hasSky = useAuth(state => state.status === 'unauthenticated');
  const ground = isPhone ? '--bg-main' : '--bg-app';
  const color = useSettings(
    ({ theme, customColors }) =>
      (theme === 'custom' && customColors[ground]) || themePalette(theme)?.[ground],
  );
  return <meta name="theme-color" content={isPhone && hasSky ? SKY : color} />;
}
