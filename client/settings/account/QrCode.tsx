import { QRCodeSVG } from 'qrcode.react';

/** The authenticator's link as a picture, drawn here, since the link holds the secret. */
export default function QrCode({ link }: { link: string }) {
  return <QRCodeSVG value={link} size={220} level="M" marginSize={4} title="Authenticator setup QR code" />;
}
