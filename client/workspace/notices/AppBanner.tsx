import { type ComponentProps, useState } from 'react';
import { createPortal } from 'react-dom';
import { Banner } from '#ui/notices/Banner.tsx';

/** A banner about the whole app. It is shown below the title bar, where no call or dialog covers it. */
export function AppBanner(props: ComponentProps<typeof Banner>) {
  const [place] = useState(() => document.getElementById('banners'));
  return place && createPortal(<Banner {...props} />, place);
}
