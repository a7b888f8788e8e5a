/*
 * Puts one animated character on each requested seat and returns them in a group that is already
 * part of the scene. `seats` holds indexes into `seating.seats`, and the demo people repeat when
 * there are more seats than people.
 */
import { Group, type Scene } from 'three';
import { createCharacterKit } from '../../client/characters/characterKit.ts';
import { wait } from '../../client/core/async.ts';
import type { Seating } from '../../client/rooms/scene/surroundings/seating.ts';
import { demoPeople } from '../../localserver/demoData/people.ts';
import { getPointBeside } from '../../rules/rooms/floor.ts';

/** Seats the demo people like the client does. Those on a bed lie on their back. */
export async function seatPeople(
  scene: Scene,
  seating: Seating,
  seats: readonly number[],
  seconds = 1,
): Promise<Group> {
  const guests = new Group();
  scene.add(guests);
  if (seats.length === 0) return guests;
  const characters = await createCharacterKit();
  for (const [at, seat] of seats.entries()) {
    const body = characters.create(demoPeople[at % demoPeople.length]?.character);
    // Some models load after the character has been created.
    while (body.object.children.length === 0) await wait(20);
    const [x, z] = seating.seats[seat] ?? [0, 0];
    const isLying = seating.lying(seat);
    // The outer group takes the place and heading, so that the body can be tipped onto its back
    // within it, independently of the direction it faces.
    const chair = new Group().add(body.object);
    const { x: atX, z: atZ } = getPointBeside({ x, z }, seating.heading(seat), seating.ahead(seat));
    chair.position.set(atX, seating.height(seat), atZ);
    chair.rotation.y = seating.heading(seat);
    if (isLying) {
      body.object.rotation.x = -Math.PI / 2;
      body.object.position.y = body.backDepth;
    } else body.setSeat(seating.height(seat) - seating.footing(seat));
    // Advances the animation in steps of 0.1 without waiting for real time, so the pose has moved
    // on before a picture is taken.
    for (let time = 0; time < seconds; time += 0.1) body.animate(isLying ? 'idle' : 'sit', 0.1);
    guests.add(chair);
  }
  return guests;
}
