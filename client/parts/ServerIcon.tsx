import type { Server } from '#contract/places/servers.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { SERVER_COLOR } from '#core/servers/servers.ts';
import { SquareIcon } from '#ui/people/SquareIcon.tsx';

type ServerIconProps = {
  server: Pick<Server, 'name' | 'iconUrl' | 'iconColor'>;
  /** In pixels. Defaults to the size set in CSS. */
  size?: number;
};

/** A server's picture. Screen readers skip it, so show the name beside it. */
export const ServerIcon = ({ server: { name, iconUrl, iconColor }, size }: ServerIconProps) => (
  <SquareIcon
    name={name}
    src={iconUrl && getMediaUrl(iconUrl)}
    color={iconColor || SERVER_COLOR}
    size={size}
  />
);
