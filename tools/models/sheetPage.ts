/*
 * Renders 3D models in the browser and adds each picture to the page with a label. `drawModels`
 * keeps one renderer and one camera for all files, but gives each model its own scene with a floor
 * and light. It measures the model at rest and sets the camera by that before it folds legs or
 * fills morph targets, so framing and the height in the labels belong to the unposed model.
 * Standing views come first, clips last.
 */
import {
  AnimationMixer,
  Box3,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  PlaneGeometry,
  Quaternion,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { lightScene } from '../../client/characters/stage/lightScene.ts';
import { createFilmGrade } from '../../client/scene/filmGrade.ts';
import { getMeshes } from '../../client/scene/models.ts';
import { getPicture, showFigure } from '../pictures/showFigure.ts';

export type Sheet = {
  /** Paths in the folder of 3D models, without their extension. */
  readonly files: readonly string[];
  readonly clips: 'none' | 'two moments' | 'step by step';
  readonly sitting: boolean;
  readonly blinking: boolean;
  /** Angle from which clips are shown, in radians. */
  readonly turn: number;
  /** Height that a picture shows, in metres. Defaults to the whole model. */
  readonly size?: number;
};

const WIDTH = 320;
const HEIGHT = 420;
const STANDING = [-0.3, -1.6, Math.PI - 0.45];
/**
 * Eighths of a clip: moment 4 of a 2 s clip is 1 s. The steps end at 7, because 8 is the end,
 * where a looping clip starts over.
 */
const MOMENTS = { none: [], 'two moments': [1, 4], 'step by step': [0, 1, 2, 3, 4, 5, 6, 7] };

/** Folds the legs like the client does for someone who is sitting: thighs forwards, shins down. */
function sit(model: Object3D): void {
  const isClassic = !!model.getObjectByName('UpperLegL');
  const aim = (from: Object3D | undefined, to: Object3D | undefined, direction: Vector3) => {
    if (!from?.parent || !to) return;
    const current = to.getWorldPosition(new Vector3()).sub(from.getWorldPosition(new Vector3()));
    const turn = new Quaternion().setFromUnitVectors(current.normalize(), direction);
    const parent = from.parent.getWorldQuaternion(new Quaternion());
    // `turn` is a rotation in world space, but a bone's quaternion is relative to its parent, so
    // it is carried over with the parent's rotation and its inverse.
    from.quaternion.premultiply(parent.clone().invert().multiply(turn).multiply(parent));
    from.updateWorldMatrix(false, true);
  };
  for (const side of ['L', 'R']) {
    const [upper, lower, foot] = ['UpperLeg', 'LowerLeg', 'Foot'].map(part =>
      model.getObjectByName(isClassic ? part + side : `J_Bip_${side}_${part}`),
    );
    // Thigh before shin: the shin hangs from it, so a later turn of the thigh would tilt a shin
    // that already points down.
    aim(upper, lower, new Vector3(0, 0, isClassic ? 1 : -1));
    aim(lower, foot, new Vector3(0, -1, 0));
  }
}

/** Draws each model from three sides, and its clips from one. */
export async function drawModels({ files, clips, sitting, blinking, turn, ...sheet }: Sheet): Promise<void> {
  const renderer = new WebGLRenderer({ antialias: true, alpha: true, preserveDrawingBuffer: true });
  renderer.setSize(WIDTH, HEIGHT);
  renderer.toneMapping = createFilmGrade();
  renderer.toneMappingExposure = 1.1;
  const camera = new PerspectiveCamera(16, WIDTH / HEIGHT, 0.02, 60);

  for (const file of files) {
    const { scene: model, animations, userData } = await new GLTFLoader().loadAsync(`/lounge/${file}.glb`);
    const facing = userData.gltfExtensions?.VRM ? Math.PI : 0;
    const floor = new Mesh(new PlaneGeometry(9, 9), new MeshStandardMaterial({ color: '#4a3f78' }));
    floor.rotation.x = -Math.PI / 2;
    const scene = new Scene().add(model, floor);
    lightScene(scene);
    for (const mesh of getMeshes(model)) mesh.frustumCulled = false;

    const { min, max } = new Box3().setFromObject(model, true);
    const long = Math.max(max.x - min.x, max.z - min.z);
    // Width counts as the height it needs in this frame: arms 1.6 m across need 1.6 * 420 / 320 =
    // 2.1 m, or 2.352 m with the margin.
    const size = sheet.size ?? 1.12 * Math.max(max.y, (long * HEIGHT) / WIDTH);
    // Half of the camera's 16 degrees: a size of 1.8 m puts it 0.9 / tan(8°) = 6.4 m away.
    const away = size / 2 / Math.tan((Math.PI / 180) * 8);
    camera.position.set(0, size * 0.46 + away * 0.1, away);
    camera.lookAt(0, size * 0.46, 0);
    const show = (angle: number, label: string) => {
      model.rotation.y = facing + angle;
      renderer.render(scene, camera);
      showFigure(label, getPicture(renderer));
    };

    // Before the first `show`, as `sit` aims along world axes and `show` turns the model.
    if (sitting) sit(model);
    if (blinking) for (const { morphTargetInfluences } of getMeshes(model)) morphTargetInfluences?.fill(1);
    const name = file.replace(/^.*\//, '');
    if (clips !== 'step by step') for (const side of STANDING) show(side, `${name} ${max.y.toFixed(2)} m`);
    const mixer = new AnimationMixer(model);
    for (const clip of animations) {
      mixer.stopAllAction();
      const action = mixer.clipAction(clip).play();
      for (const moment of MOMENTS[clips]) {
        action.time = (clip.duration * moment) / 8;
        // A step of 0 seconds applies the time set above without moving it on.
        mixer.update(0);
        show(turn, `${name} ${clip.name} ${moment}/8`);
      }
    }
  }
}
