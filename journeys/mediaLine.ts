import { createSocket, type RemoteInfo } from 'node:dgram';

type Address = Pick<RemoteInfo, 'address' | 'port'>;

/** An address at which a page offers to be reached, within what pages say to each other about their links. */
const OFFERED = /(candidate:\S+ \d+ \w+ \d+ )(\S+) (\d+)/g;
/** Nothing listens here. */
const NOWHERE = 9;

/**
 * What pages send each other without the server: sound and pictures. They find each other by the addresses they are
 * told, so they are told others, from which every packet is passed on for as long as the line is whole.
 */
export function mediaLine() {
  let isCut = false;
  const doors = new Map<string, Promise<number>>();

  /** Like a router: each sender has a port of its own to the page, on which the answers come back. */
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
    /** The same message, with addresses that lead over this line. */
    async over(message: string): Promise<string> {
      const ports = await Promise.all(
        [...message.matchAll(OFFERED)].map(([, , address = '', port]) => portFor(address, Number(port))),
      );
      return message.replace(OFFERED, (_, start, address) => `${start}${address} ${ports.shift()}`);
    },
  };
}
