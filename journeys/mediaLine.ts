import { createSocket, type RemoteInfo } from 'node:dgram';

type Address = Pick<RemoteInfo, 'address' | 'port'>;

/** An address at which a page can be reached, inside the messages that pages exchange to connect. */
const OFFERED = /(candidate:\S+ \d+ \w+ \d+ )(\S+) (\d+)/g;
/** A port on which nothing listens. */
const NOWHERE = 9;

/**
 * A relay for the sound and video that pages send each other directly. The addresses that pages exchange are replaced with
 * the relay's own, so a test can interrupt the packets.
 */
export function mediaLine() {
  let isCut = false;
  const doors = new Map<string, Promise<number>>();

  /** Works like a router: each sender gets a port of its own, which receives the page's answers. */
  function openDoor(page: Address): Promise<number> {
    const ways = new Map<string, ReturnType<typeof createSocket>>();
    const door = createSocket('udp4').unref();
    function openWay(guest: Address) {
      const way = createSocket('udp4').unref();
      way.on('message', packet => isCut || door.send(packet, guest.port, guest.address));
      return way;
    }
    door.on('message', (packet, guest) => {
      if (isCut) return;
      const name = `${guest.address}:${guest.port}`;
      const way = ways.get(name) ?? openWay(guest);
      ways.set(name, way);
      way.send(packet, page.port, page.address);
    });
    return new Promise(resolve => door.bind(0, () => resolve(door.address().port)));
  }

  async function portFor(address: string, port: number): Promise<number> {
    if (!/^[\d.]+$/.test(address) || port === NOWHERE) return NOWHERE;
    const name = `${address}:${port}`;
    const door = doors.get(name) ?? openDoor({ address, port });
    doors.set(name, door);
    return door;
  }

  return {
    cut() {
      isCut = true;
    },
    mend() {
      isCut = false;
    },
    /** Returns the message with the relay's addresses instead of the page's. */
    async over(message: string): Promise<string> {
      const ports = await Promise.all(
        [...message.matchAll(OFFERED)].map(([, , address = '', port]) => portFor(address, Number(port))),
      );
      return message.replace(OFFERED, (_, start, address) => `${start}${address} ${ports.shift()}`);
    },
  };
}
