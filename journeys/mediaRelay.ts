import { createSocket, type RemoteInfo } from 'node:dgram';

type Address = Pick<RemoteInfo, 'address' | 'port'>;

/** The address and port in an ICE candidate. */
const CANDIDATE = /(candidate:\S+ \d+ \w+ \d+ )(\S+) (\d+)/g;
const UNUSED_PORT = 9;

/**
 * A relay for the sound and video that pages send each other directly. Pages connect through it because it changes their
 * ICE candidates, so a test can interrupt the packets.
 */
export function createMediaRelay() {
  let isCut = false;
  const relayPorts = new Map<string, Promise<number>>();

  /** Works like NAT: each sender gets a port of its own, which receives the page's replies. */
  function openRelayPort(page: Address): Promise<number> {
    const senderSockets = new Map<string, ReturnType<typeof createSocket>>();
    const pageSocket = createSocket('udp4').unref();
    function createSenderSocket(sender: Address) {
      const senderSocket = createSocket('udp4').unref();
      senderSocket.on('message', packet => isCut || pageSocket.send(packet, sender.port, sender.address));
      return senderSocket;
    }
    pageSocket.on('message', (packet, sender) => {
      if (isCut) return;
      const name = `${sender.address}:${sender.port}`;
      const senderSocket = senderSockets.get(name) ?? createSenderSocket(sender);
      senderSockets.set(name, senderSocket);
      senderSocket.send(packet, page.port, page.address);
    });
    return new Promise(resolve => pageSocket.bind(0, () => resolve(pageSocket.address().port)));
  }

  async function getRelayPort(address: string, port: number): Promise<number> {
    if (!/^[\d.]+$/.test(address) || port === UNUSED_PORT) return UNUSED_PORT;
    const name = `${address}:${port}`;
    const relayPort = relayPorts.get(name) ?? openRelayPort({ address, port });
    relayPorts.set(name, relayPort);
    return relayPort;
  }

  return {
    cut() {
      isCut = true;
    },
    restore() {
      isCut = false;
    },
    /** Returns the message with ICE candidates that lead to the relay. */
    async replaceAddresses(message: string): Promise<string> {
      const ports = await Promise.all(
        [...message.matchAll(CANDIDATE)].map(([, , address = '', port]) =>
          getRelayPort(address, Number(port)),
        ),
      );
      return message.replace(CANDIDATE, (_, start, address) => `${start}${address} ${ports.shift()}`);
    },
  };
}
