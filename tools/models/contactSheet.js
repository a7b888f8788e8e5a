/*
 * Loads the models named in the address one after another and adds captioned pictures of them to
 * the page. For a file it builds a scene with floor and lights, measures the model, poses it on
 * request and calls draw for several angles or clip moments. One renderer serves the whole page,
 * so draw copies its canvas after a render. The body is marked as ready once the loop is through.
 */
import * as THREE from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';

/*
 * Draws files as the client loads them. The address says which and how: file=characters/x.glb once for each; still=1
 * leaves out the clips, moving=1 shows them step by step; sitting=1, blinking=1; cell=320x420, size=1.8 (metres), turn=-1.2.
 */
const query = new URLSearchParams(location.search);
const [width, height] = (query.get('cell') ?? '320x420').split('x').map(Number);
/**
 * preserveDrawingBuffer keeps the pixels after a render, so that draw can copy them to another
 * canvas.
 */
const renderer = new THREE.WebGLRenderer({ antialias: true, alpha: true, preserveDrawingBuffer: true });
renderer.shadowMap.enabled = true;
renderer.toneMapping = THREE.ACESFilmicToneMapping;
renderer.toneMappingExposure = 1.12;
renderer.setSize(width, height);

function light(scene, size) {
  const key = new THREE.DirectionalLight('#ffdcbc', 3.1);
  const rim = new THREE.DirectionalLight('#8f7bff', 2.8);
  const glow = new THREE.DirectionalLight('#ff8552', 1.5);
  key.position.set(1.6, 3.4, 4);
  rim.position.set(-4, 2.6, -2.4);
  glow.position.set(4, 1, -3);
  key.castShadow = true;
  key.shadow.mapSize.set(1024, 1024);
  key.shadow.normalBias = size * 0.004;
  Object.assign(key.shadow.camera, {
    left: -size,
    right: size,
    top: size,
    bottom: -size,
    near: 0.5,
    far: 12,
  });
  scene.add(new THREE.HemisphereLight('#c3b6ff', '#6a4258', 1.55), key, rim, glow);
}

/** Folds the legs of somebody who sits, as the client does: thighs forward, shins down. */
function sit(model) {
  const bone = (...names) => names.map(name => model.getObjectByName(name)).find(Boolean);
  // Turns a bone until the line to the next joint points in a world direction. The turn is found
  // in world space and carried into the parent's frame, because a bone's quaternion is local.
  const aim = (from, to, direction) => {
    const [a, b] = [from, to].map(node => node.getWorldPosition(new THREE.Vector3()));
    const turn = new THREE.Quaternion().setFromUnitVectors(b.sub(a).normalize(), direction);
    const parent = from.parent.getWorldQuaternion(new THREE.Quaternion());
    from.quaternion.premultiply(parent.clone().invert().multiply(turn).multiply(parent));
    from.updateWorldMatrix(false, true);
  };
  // Skeletons with J_Bip names get their thighs aimed at -Z, in keeping with the half turn that
  // VRM files get in facing.
  const ahead = bone('UpperLegL') ? 1 : -1;
  for (const side of ['L', 'R']) {
    const [upper, lower, foot] = ['UpperLeg', 'LowerLeg', 'Foot'].map(part =>
      bone(part + side, `J_Bip_${side}_${part}`),
    );
    aim(upper, lower, new THREE.Vector3(0, 0, ahead));
    aim(lower, foot, new THREE.Vector3(0, -1, 0));
  }
}

function draw(scene, model, { turn, size, title }) {
  model.rotation.y = turn;
  // Half of the 16 degree view is 8, so a height of size fills the picture at this distance: 1.8
  // gives 0.9 / tan 8°, about 6.4.
  const distance = size / 2 / Math.tan((Math.PI / 180) * 8);
  const camera = new THREE.PerspectiveCamera(16, width / height, 0.02, 60);
  const middle = size * 0.46;
  camera.position.set(0, middle + distance * 0.1, distance);
  camera.lookAt(0, middle, 0);
  renderer.render(scene, camera);
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  canvas.getContext('2d').drawImage(renderer.domElement, 0, 0);
  const figure = document.createElement('figure');
  figure.append(canvas, title);
  document.body.append(figure);
}

for (const file of query.getAll('file')) {
  const { scene: model, animations, userData } = await new GLTFLoader().loadAsync(`/lounge/${file}`);
  const facing = userData.gltfExtensions?.VRM ? Math.PI : Number(query.get('facing') ?? 0);
  const scene = new THREE.Scene();
  const floor = new THREE.Mesh(new THREE.PlaneGeometry(9, 9), new THREE.ShadowMaterial({ opacity: 0.4 }));
  floor.rotation.x = -Math.PI / 2;
  floor.receiveShadow = true;
  model.traverse(node => {
    node.castShadow = node.receiveShadow = node.isMesh === true;
    // Culling tests bounds that need not fit a mesh moved by its bones, and could drop it from a
    // picture.
    node.frustumCulled = false;
  });
  scene.add(model, floor);
  // Measured before posing and turning, so that the pictures of one file share a scale.
  const box = new THREE.Box3().setFromObject(model, true);
  const size = Number(query.get('size') ?? Math.max(box.max.y * 1.12, (box.max.x - box.min.x) * 1.1));
  light(scene, size);
  const mixer = new THREE.AnimationMixer(model);
  if (query.has('sitting')) sit(model);
  if (query.has('blinking')) model.traverse(node => node.morphTargetInfluences?.fill(1));
  const name = file.replace(/^.*\/|\.glb$/g, '');
  if (!query.has('moving'))
    for (const turn of [-0.3, -1.6, Math.PI - 0.45])
      draw(scene, model, { turn: facing + turn, size, title: `${name} ${box.max.y.toFixed(2)} m` });
  for (const clip of query.has('still') ? [] : animations) {
    // Without this the previous clip would go on playing and blend into the next.
    mixer.stopAllAction();
    const action = mixer.clipAction(clip).play();
    const moments = query.has('moving') ? [0, 1, 2, 3, 4, 5, 6, 7] : [1, 4];
    for (const moment of moments) {
      // update(0) applies the pose without moving time on: a clip of 2 s is shown at 1 s for
      // moment 4.
      action.time = (clip.duration * moment) / 8;
      mixer.update(0);
      draw(scene, model, {
        turn: facing + Number(query.get('turn') ?? -1.2),
        size,
        title: `${name} ${clip.name} ${moment}/8`,
      });
    }
  }
}
// contactSheet.ts waits for this mark. A file that fails to load ends the module before it, and
// the wait times out.
document.body.dataset.ready = 'yes';
