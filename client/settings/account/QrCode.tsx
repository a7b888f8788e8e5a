import { QRCodeSVG } from 'qrcode.react';

/** Shows the authenticator's link as a QR code. Drawn on this device, because the link contains the secret. */
export default function QrCode({ link }: { link: string }) {
  return <QRCodeSVG value={link} size={220} level="M" marginSize={4} title="Authenticator setup QR code" />;
}
