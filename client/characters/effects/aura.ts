/*
 * Animates the glowing sprites that float around a character. The aura's kind selects a sprite and
 * a drift function from a table, and one point cloud with 28 randomly seeded particles is added to
 * the owner. On each update, the drift function writes a position and brightness into every
 * particle, and these are copied to the cloud and committed together. Positions are calculated
 * afresh from the seeds, the time and the height, so no error builds up between frames.
 */
import { Sprite, SpriteMaterial } from 'three';
import { createParticleCloud } from '#scene/particleCloud.ts';
import type { ParticleEffect, ParticleSprite } from './sprites.ts';

const AURA_COUNT = 28;
const ROUND = 6.283;
const RAIN_CLOUD = 5;

/**
 * A particle. `p`, `q` and `r` are random numbers that never change. The other fields are its
 * current position and brightness.
 */
type Particle = {
  readonly index: number;
  readonly p: number;
  readonly q: number;
  readonly r: number;
  x: number;
  y: number;
  z: number;
  light: number;
};

/** Moves a particle to its position after `time` seconds, around someone of this height. */
type Drift = (particle: Particle, time: number, height: number) => void;

function twinkle(particle: Particle, time: number, height: number): void {
  const { p, q } = particle;
  const radius = 0.35 + 0.2 * q;
  particle.x = Math.cos(ROUND * p) * radius;
  particle.z = Math.sin(ROUND * p) * radius;
  particle.y = 0.15 + p * height;
  // Negative values are cut to 0, so a particle is dark for half of each cycle of about 2.1
  // seconds. `q` shifts the cycles against each other.
  particle.light = Math.max(0, Math.sin(3 * time + 40 * q));
}

function spiralUp(particle: Particle, time: number, height: number): void {
  const { index, p, q } = particle;
  const span = height + 0.4;
  // `q` spreads the starting heights, and the remainder sends a particle back to the bottom. At a
  // height of 1.8 the span is 2.2, so a particle with `p` = 0.5 rises 0.35 per second and starts
  // over after about 6.3 seconds.
  const rise = (q * span + time * (0.25 + 0.2 * p)) % span;
  const angle = ROUND * p + 0.6 * time;
  const radius = 0.35 + 0.15 * p;
  particle.x = Math.cos(angle) * radius;
  particle.z = Math.sin(angle) * radius;
  particle.y = 0.2 + rise;
  // Fades out over the last 0.5 of the climb, which hides the jump back to the bottom.
  particle.light = Math.min(1, 2 * (span - rise)) * (index % 2 ? 1 : 0.7);
}

function hover(particle: Particle, time: number, height: number): void {
  const { p, q } = particle;
  const phase = time * (0.3 + 0.3 * p) + ROUND * q;
  particle.x = Math.cos(phase) * (0.45 + 0.3 * p);
  // The factor 1.3 gives the two axes different periods, so the path wanders instead of repeating
  // one ellipse.
  particle.z = Math.sin(1.3 * phase) * (0.45 + 0.3 * q);
  particle.y = height * (0.3 + 0.6 * p) + 0.15 * Math.sin(1.5 * time + 9 * q);
  particle.light = 0.5 + 0.5 * Math.sin(4 * time + 30 * p);
}

function rain(particle: Particle, time: number, height: number): void {
  // Goes from 0 to 1 in about 0.42 seconds. At a height of 1.8, a drop falls from 2.0 to 0.74 in
  // that time and dims from 1 to 0.4.
  const fallen = (particle.q + 2.4 * time) % 1;
  particle.x = 0.55 * (particle.p - 0.5);
  particle.z = 0.35 * (particle.r - 0.5);
  particle.y = height + 0.2 - 0.7 * height * fallen;
  particle.light = 1 - 0.6 * fallen;
}

function driftDown(particle: Particle, time: number, height: number): void {
  const { p, q, r } = particle;
  const span = height + 0.6;
  const fall = (q * span + 0.3 * time) % span;
  particle.x = 1.2 * (p - 0.5) + 0.12 * Math.sin(time + 9 * q);
  particle.z = 1.1 * (r - 0.5);
  particle.y = height + 0.5 - fall;
  // Fades in over the first third of a metre, so that particles don't pop up at the top.
  particle.light = Math.min(1, 3 * fall);
}

/** Number of stars in a halo. Every third particle is a star. */
const CROWN_STARS = 10;

function crown(particle: Particle, time: number, height: number): void {
  // The stars are particles 0, 3, 6 and so on up to 27. Dividing by 30 puts them 36 degrees apart,
  // which closes the circle evenly.
  const phase = 1.2 * time + (particle.index / (3 * CROWN_STARS)) * ROUND;
  particle.x = 0.38 * Math.cos(phase);
  particle.z = 0.38 * Math.sin(phase);
  particle.y = height + 0.08 + 0.03 * Math.sin(2 * phase);
  particle.light = particle.index % 3 ? 0 : 1;
}

type Aura = {
  readonly sprite: ParticleSprite;
  readonly size: number;
  readonly drift: Drift;
  readonly color?: string;
};

/** In the order of `AURAS`. */
const AURA_KINDS: readonly (Aura | null)[] = [
  null,
  { sprite: 'sparkle', size: 0.2, drift: twinkle },
  { sprite: 'heart', size: 0.24, drift: spiralUp },
  { sprite: 'note', size: 0.26, drift: spiralUp },
  { sprite: 'firefly', size: 0.14, drift: hover },
  { sprite: 'rain', size: 0.18, drift: rain, color: '#9fc8ff' },
  { sprite: 'leaf', size: 0.2, drift: driftDown },
  { sprite: 'snow', size: 0.17, drift: driftDown },
  { sprite: 'star', size: 0.2, drift: crown },
  { sprite: 'bubble', size: 0.2, drift: spiralUp },
];

function createParticles(): Particle[] {
  // Two numbers per particle serve three fields: `r` of particle 0 is seed 3, which is also `q` of
  // particle 1. The last particle asks for seed 57 of 56 and wraps to seed 1.
  const seeds = Array.from({ length: 2 * AURA_COUNT }, Math.random);
  const seed = (at: number) => seeds[at % seeds.length] ?? 0;
  return Array.from({ length: AURA_COUNT }, (_, index) => ({
    index,
    p: seed(2 * index),
    q: seed(2 * index + 1),
    r: seed(2 * index + 3),
    x: 0,
    y: 0,
    z: 0,
    light: 0,
  }));
}

/** Creates the particles that float around someone. Returns null if there are none. */
export function createAura({ owner, kind, color, sprites }: ParticleEffect) {
  const aura = AURA_KINDS[kind];
  if (!aura) return null;
  const particles = createParticles();
  const cloud = createParticleCloud({
    count: AURA_COUNT,
    sprite: sprites.get(aura.sprite),
    size: aura.size,
    color: aura.color ?? color,
  });
  owner.add(cloud.points);
  let sky: Sprite | null = null;
  if (kind === RAIN_CLOUD) {
    const map = sprites.get('cloud');
    sky = new Sprite(new SpriteMaterial({ map, color: '#c9d3e6', transparent: true, depthWrite: false }));
    sky.scale.set(0.75, 0.45, 1);
    owner.add(sky);
  }
  return {
    update(time: number, height: number): void {
      for (const particle of particles) {
        aura.drift(particle, time, height);
        cloud.place(particle.index, particle.x, particle.y, particle.z);
        cloud.light(particle.index, particle.light);
      }
      cloud.commit();
      sky?.position.set(0.05 * Math.sin(0.7 * time), height + 0.32, 0);
    },
    dispose(): void {
      cloud.dispose();
      sky?.removeFromParent();
      // The texture comes from `sprites`, which other characters use too, so only the material is
      // disposed.
      sky?.material.dispose();
    },
  };
}
