/**
 * The renderer: a picture is the average of many cheap ones. Each pass has a sun that moves a little (soft shadow edges)
 * and one lamp somewhere on the sky (averaged, this is the darkness of corners). A colour step then brushes ridges light and
 * creases dark, draws a thin plum contour, and adds the glow of whatever shines.
 */
import * as THREE from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { geometryOf } from './model.js';
import { halton } from './numbers.js';
import { DAY } from './stages.js';
import { addPass, emptyShapes, findEdges, finishPicture, shapeMaterial, showGlow, surfaceMaterial } from './shaders.js';

const { Vector3 } = THREE;
/**
 * In radians, about 137.5 degrees. Turning by it from one sky lamp to the next spreads them round
 * the sky without lining them up in spokes.
 */
const GOLDEN_ANGLE = 2.399963;
const MOST_EDGE_PASSES = 12;
const OUTLINE = '#241c38';

const newCanvas = (width, height) => Object.assign(document.createElement('canvas'), { width, height });

/** How far an orthographic camera stands from its target. */
const AWAY = 120;

/** A camera with true perspective whose horizon may lie anywhere, even outside the picture; it always looks level. */
class Lens extends THREE.PerspectiveCamera {
  constructor(focal, horizon, aspect) {
    super();
    this.frame = { focal, horizon, aspect };
    this.near = 1;
    this.far = 300;
  }

  updateProjectionMatrix() {
    // The parent's constructor already calls this method, before `frame` is set. That early call
    // has to do nothing, which is why `cameraOf` calls it again once the camera is built.
    if (!this.frame) return;
    const { focal, horizon, aspect } = this.frame;
    // `view` is null until `shift` sets an offset. Reading it here is what lets the sub-pixel
    // shifts work with this hand-made projection too.
    const { enabled, offsetX, offsetY, width, height } = this.view ?? {};
    const [dx, dy] = enabled ? [offsetX / width, offsetY / height] : [0, 0];
    // Both helpers turn a share of the picture (0 is left or top, 1 is right or bottom) into a
    // slope. The slopes serve directly as frustum sides because `near` is 1; another `near` would
    // have to be multiplied in. With focal 1, horizon 0.3 and aspect 0.5, the top lies at 0.15 and
    // the bottom at -0.35.
    const across = (share) => (share - 0.5 + dx) / focal;
    const up = (share) => ((horizon - share - dy) * aspect) / focal;
    this.projectionMatrix.makePerspective(across(0), across(1), up(0), up(1), this.near, this.far);
    this.projectionMatrixInverse.copy(this.projectionMatrix).invert();
  }
}

export class Renderer {
  constructor(width, height) {
    this.width = width;
    this.height = height;
    this.canvas = newCanvas(width, height);
    // `alpha` keeps the background transparent, and `preserveDrawingBuffer` keeps the canvas
    // readable when `compose` and `addGlow` copy it after rendering.
    const gl = new THREE.WebGLRenderer({ canvas: this.canvas, alpha: true, preserveDrawingBuffer: true });
    gl.setPixelRatio(1);
    gl.setSize(width, height, false);
    gl.setClearColor(0, 0);
    // Passes are summed by rendering over and over into the same target. With automatic clearing
    // each render would wipe the sum, so every target is cleared by hand where it needs it.
    gl.autoClear = false;
    gl.shadowMap.enabled = true;
    gl.shadowMap.type = THREE.PCFShadowMap;
    gl.toneMapping = THREE.NoToneMapping;
    this.gl = gl;
    this.room = new THREE.PMREMGenerator(gl).fromScene(new RoomEnvironment(), 0.05).texture;

    // The same uniform objects go to every surface material, those of painted bodies included, so
    // `sceneOf` sets a stage's values once for all of them.
    this.shared = {
      uNight: { value: 0 },
      uRim: { value: 0 },
      uGrain: { value: 0 },
      uGrainScale: { value: 1 },
    };
    this.solid = surfaceMaterial(this.shared);
    this.glass = surfaceMaterial(this.shared, { glass: true });

    // Nearest filtering returns stored values unblended, and full floats keep precision while many
    // small shares are added up. Only `pass`, which holds a single rendering, makes do with half
    // floats.
    const exact = { type: THREE.FloatType, magFilter: THREE.NearestFilter, minFilter: THREE.NearestFilter };
    const target = (options) => new THREE.WebGLRenderTarget(width, height, { ...exact, ...options });
    this.pass = target({ type: THREE.HalfFloatType });
    this.light = target({ depthBuffer: false });
    this.shapes = target({});
    this.edges = target({ depthBuffer: false });

    this.add = addPass();
    this.shape = shapeMaterial();
    this.empty = emptyShapes();
    this.find = findEdges(this.shapes.texture, width, height);
    this.finish = finishPicture(this.light.texture, this.edges.texture);
    this.shine = showGlow(this.pass.texture);
    // One square serves all full-screen steps; `cover` swaps its material. Culling is off so that
    // it is drawn wherever its bounds seem to lie.
    this.screen = new THREE.Mesh(new THREE.PlaneGeometry(2, 2));
    this.screen.frustumCulled = false;
    this.screenScene = new THREE.Scene().add(this.screen);
    this.screenCamera = new THREE.OrthographicCamera(-1, 1, 1, -1, 0, 1);

    this.sun = new THREE.DirectionalLight();
    this.sky = new THREE.DirectionalLight();
    for (const lamp of [this.sun, this.sky]) {
      lamp.castShadow = true;
      lamp.shadow.bias = -0.0015;
      lamp.shadow.radius = 1;
    }
    this.bounce = new THREE.HemisphereLight();
    // A shadow material is invisible except where a shadow falls, so the ground darkens the
    // picture under the model without showing a floor.
    this.ground = new THREE.Mesh(
      new THREE.PlaneGeometry(200, 200).rotateX(-Math.PI / 2),
      new THREE.ShadowMaterial({ color: '#1c1830' }),
    );
    this.ground.receiveShadow = true;
  }

  /** Draws a model on a stage (`stages.js`) and returns a canvas. */
  draw(model, changes = {}) {
    // The merge is shallow: a nested record such as `haze` replaces the default one as a whole.
    const stage = { ...DAY, ...changes };
    const camera = this.cameraOf(stage);
    const scene = this.sceneOf(model, stage);
    // The order matters. `compose` reads the sums of both gathering steps, and `addGlow` comes
    // last because it switches off the lamps that the others need. The next `sceneOf` sets them
    // again.
    this.gatherLight(scene, camera, stage);
    this.gatherEdges(scene, camera, stage);
    const picture = this.compose(stage);
    if (stage.glow > 0) this.addGlow(picture, scene, camera, stage);
    // Geometries and picture textures are made anew for each drawing, so their GPU memory has to
    // be released here. The ground is skipped because it is reused.
    scene.traverse((thing) => {
      if (thing === this.ground) return;
      thing.geometry?.dispose();
      thing.material?.userData?.picture?.dispose();
    });
    return stage.outline ? outlined(picture, stage.outline * this.width) : picture;
  }

  cameraOf({ lens, azimuth, elevation, width, middle, ground, target }) {
    if (lens) {
      const camera = new Lens(lens.focal, lens.horizon, this.height / this.width);
      camera.position.set(0, lens.height, lens.back);
      camera.updateProjectionMatrix();
      return camera;
    }
    const [a, e] = [azimuth, elevation].map((degrees) => (degrees * Math.PI) / 180);
    // `middle` is the share of the picture left of the target, `ground` the share above it. For a
    // width of 10 on a 200×100 picture the height is 5, and with `ground` 0.8 the view reaches 4
    // up and 1 down from the target.
    const height = (width * this.height) / this.width;
    const camera = new THREE.OrthographicCamera(
      -width * middle,
      width * (1 - middle),
      height * ground,
      -height * (1 - ground),
      0.1,
      400,
    );
    // Azimuth 0 looks from +z and 90 from +x; elevation lifts the camera from level towards
    // straight above.
    const away = new Vector3(Math.sin(a) * Math.cos(e), Math.sin(e), Math.cos(a) * Math.cos(e));
    camera.position.set(...target).addScaledVector(away, AWAY);
    camera.lookAt(...target);
    return camera;
  }

  sceneOf(model, stage) {
    const scene = new THREE.Scene();
    for (const kind of ['solid', 'glass']) {
      if (!model[kind].index.length) continue;
      const mesh = new THREE.Mesh(geometryOf(model[kind]), this[kind]);
      mesh.castShadow = kind === 'solid';
      mesh.receiveShadow = true;
      // `gatherEdges` looks for this mark to leave glass out.
      mesh.userData.glass = kind === 'glass';
      scene.add(mesh);
    }
    for (const { part, picture, area, place } of model.painted) {
      const texture = new THREE.CanvasTexture(picture);
      texture.colorSpace = THREE.SRGBColorSpace;
      texture.anisotropy = 4;
      const mesh = new THREE.Mesh(geometryOf(part.solid), surfaceMaterial(this.shared, { picture: texture, area }));
      mesh.material.userData.picture = texture;
      mesh.castShadow = mesh.receiveShadow = true;
      // The part was built in a model of its own, so its vertices stay in the body's own x and y,
      // which `area` refers to. Its place in the town is therefore applied to the mesh, not to the
      // vertices.
      mesh.applyMatrix4(place);
      scene.add(mesh);
    }
    // The targets must be in the scene as well, or their world positions, and with them the
    // directions of the lamps, would not be updated. Adding them here also takes them out of the
    // previous drawing's scene.
    scene.add(this.sun, this.sun.target, this.sky, this.sky.target, this.bounce);
    if (stage.groundShadow > 0) scene.add(this.ground);
    this.ground.material.opacity = stage.groundShadow;
    scene.environment = this.room;
    scene.environmentIntensity = stage.room;

    /* Distance turns into the colour of the air. */
    const { colour = '#ffffff', from = 1e4, to = 2e4 } = stage.haze ?? {};
    // Haze is measured from the target for the orthographic camera, which stands 120 away: `from`
    // 10 starts the fog at 130. With a lens it is measured from the camera itself.
    const away = stage.lens ? 0 : AWAY;
    scene.fog = stage.haze ? new THREE.Fog(colour, away + from, away + to) : null;
    this.find.uniforms.haze.value.set(away + from, away + to);

    this.shared.uNight.value = stage.night;
    this.shared.uRim.value = stage.rim;
    this.shared.uGrain.value = stage.grain;
    this.shared.uGrainScale.value = stage.grainScale;
    this.sun.color.set(stage.sun);
    this.sun.intensity = stage.sunStrength;
    this.sky.intensity = stage.skyStrength;
    this.bounce.color.set(stage.bounceTop);
    this.bounce.groundColor.set(stage.bounceGround);
    this.bounce.intensity = stage.bounceStrength;
    for (const lamp of [this.sun, this.sky]) {
      lamp.target.position.set(...stage.centre);
      const { camera, mapSize } = lamp.shadow;
      // The shadow box is a square of twice `reach` round the centre, so a larger reach spreads
      // the same map thinner: reach 8 with a map of 1024 gives about 0.016 units per texel. The
      // lamps stand 2.5 reaches away, well inside the far limit of 6.
      camera.left = camera.bottom = -stage.reach;
      camera.right = camera.top = stage.reach;
      camera.near = 0.5;
      camera.far = stage.reach * 6;
      camera.updateProjectionMatrix();
      lamp.shadow.normalBias = stage.shadowBias;
      // The map is allocated once at its first use, so a new size takes effect only when the old
      // map is released and cleared.
      if (mapSize.x !== stage.shadowMap) {
        mapSize.set(stage.shadowMap, stage.shadowMap);
        lamp.shadow.map?.dispose();
        lamp.shadow.map = null;
      }
    }
    return scene;
  }

  gatherLight(scene, camera, stage) {
    const { gl } = this;
    const centre = new Vector3(...stage.centre);
    const sunFrom = new Vector3(...stage.sunFrom).normalize();
    // `across` and `along` span the plane at right angles to the sun's direction, in which the sun
    // is moved about. `sunFrom` must lean away from the upright, or both come out as zero.
    const across = new Vector3(0, 1, 0).cross(sunFrom).normalize();
    const along = sunFrom.clone().cross(across);
    const [skyTop, skyHorizon] = [new THREE.Color(stage.skyTop), new THREE.Color(stage.skyHorizon)];
    gl.setRenderTarget(this.light);
    gl.clear();
    this.add.uniforms.pass.value = this.pass.texture;
    // The weights of all passes add up to 1, so the sum in `light` is an average and brightness
    // does not depend on the number of passes.
    this.add.uniforms.weight.value = 1 / stage.passes;
    for (let i = 0; i < stage.passes; i++) {
      this.shift(camera, i);
      // A random-looking point on a disc; the square root spreads points evenly over its area
      // instead of crowding them in the middle. Counting starts at 1 because `halton(0)` is 0.
      // Primes 5 and 7 keep the sun's moves independent of the pixel shifts, which use 2 and 3.
      const turn = halton(i + 1, 5) * Math.PI * 2;
      const off = Math.sqrt(halton(i + 1, 7)) * stage.sunSoftness;
      const from = sunFrom
        .clone()
        .addScaledVector(across, Math.cos(turn) * off)
        .addScaledVector(along, Math.sin(turn) * off);
      this.sun.position.copy(centre).addScaledVector(from.normalize(), stage.reach * 2.5);

      // Points spread evenly over a disc and lifted onto the dome favour the upper sky, as light
      // on level ground does. With 4 passes the heights run from 0.94 down to 0.4; the factor 0.96
      // keeps every lamp above 0.2, so none shines in flat along the ground.
      const outward = Math.sqrt(((i + 0.5) / stage.passes) * 0.96);
      const high = Math.sqrt(1 - outward * outward);
      const where = new Vector3(Math.cos(i * GOLDEN_ANGLE) * outward, high, Math.sin(i * GOLDEN_ANGLE) * outward);
      this.sky.position.copy(centre).addScaledVector(where, stage.reach * 2.5);
      this.sky.color.copy(skyHorizon).lerp(skyTop, Math.min(1, high * 1.2));

      gl.setRenderTarget(this.pass);
      gl.clear();
      gl.render(scene, camera);
      this.cover(this.add, this.light);
    }
  }

  gatherEdges(scene, camera, stage) {
    const { gl } = this;
    // Under the override material, glass and ground would be drawn like solid shapes and get
    // contours of their own.
    const hidden = scene.children.filter((thing) => thing.userData.glass || thing === this.ground);
    for (const thing of hidden) thing.visible = false;
    scene.overrideMaterial = this.shape;
    const passes = Math.min(MOST_EDGE_PASSES, stage.passes);
    // Divided by the capped count, not by `stage.passes`: at 48 passes, 1/48 would leave the edges
    // at a quarter of their strength.
    this.find.uniforms.weight.value = 1 / passes;
    this.find.uniforms.contourStep.value = stage.contourStep;
    gl.setRenderTarget(this.edges);
    gl.clear();
    for (let i = 0; i < passes; i++) {
      this.shift(camera, i);
      gl.setRenderTarget(this.shapes);
      gl.clear();
      // Has to come before the scene, which is drawn over it. It also leaves `shapes` as the
      // current target, which the next render relies on.
      this.cover(this.empty, this.shapes);
      gl.render(scene, camera);
      this.cover(this.find, this.edges);
    }
    scene.overrideMaterial = null;
    for (const thing of hidden) thing.visible = true;
  }

  compose(stage) {
    // The uniforms carry the same names as the stage's fields, so a new setting needs both.
    for (const name of ['exposure', 'ridge', 'crease', 'contour', 'saturation', 'contrast', 'fade'])
      this.finish.uniforms[name].value = stage[name];
    this.gl.setRenderTarget(null);
    this.gl.clear();
    this.cover(this.finish, null);
    // Copied out because `addGlow` and the next drawing reuse the renderer's canvas.
    const picture = newCanvas(this.width, this.height);
    picture.getContext('2d').drawImage(this.canvas, 0, 0);
    return picture;
  }

  /** Draws the scene with every light off and lays what still shines over the picture, blurred twice. */
  addGlow(picture, scene, camera, stage) {
    const { gl } = this;
    for (const lamp of [this.sun, this.sky, this.bounce]) lamp.intensity = 0;
    scene.environmentIntensity = 0;
    // Black fog, so that the air's colour is not taken for something that shines.
    scene.fog?.color.set(0);
    this.shared.uRim.value = 0;
    this.ground.visible = false;
    // Drops the last pass's sub-pixel shift, which would otherwise stay in the camera.
    camera.clearViewOffset();
    gl.setRenderTarget(this.pass);
    gl.clear();
    gl.render(scene, camera);
    this.ground.visible = true;
    gl.setRenderTarget(null);
    gl.clear();
    this.cover(this.shine, null);
    const context = picture.getContext('2d');
    // Radii grow with the picture, so the glow looks alike at every size: `glowSize` 1 at a width
    // of 512 gives blurs of 6 and 20 pixels.
    const blur = (stage.glowSize * this.width) / 256;
    context.globalCompositeOperation = 'lighter';
    for (const [radius, strength] of [
      [3, 0.55],
      [10, 0.45],
    ]) {
      context.globalAlpha = stage.glow * strength;
      context.filter = `blur(${radius * blur}px)`;
      context.drawImage(this.canvas, 0, 0);
    }
  }

  /** Moves the picture by a part of a pixel: averaged, this smooths every edge. */
  shift(camera, i) {
    // Offsets lie within half a pixel either way; pass 0 gives 0 and about -0.17. Light and edges
    // go through the same sequence, so their samples match pass by pass.
    camera.setViewOffset(
      this.width,
      this.height,
      halton(i + 1, 2) - 0.5,
      halton(i + 1, 3) - 0.5,
      this.width,
      this.height,
    );
  }

  cover(material, target) {
    this.screen.material = material;
    // Nothing is cleared here, which lets the adding materials build up their sums. `null` stands
    // for the canvas.
    this.gl.setRenderTarget(target);
    this.gl.render(this.screenScene, this.screenCamera);
  }
}

/** The picture with its own dark silhouette stamped round it, a little heavier below. */
function outlined(picture, thickness) {
  const { width, height } = picture;
  const silhouette = newCanvas(width, height);
  const ink = silhouette.getContext('2d');
  ink.drawImage(picture, 0, 0);
  // From here on paint lands only where the picture already has pixels, and takes over their
  // transparency.
  ink.globalCompositeOperation = 'source-in';
  ink.fillStyle = OUTLINE;
  ink.fillRect(0, 0, width, height);
  const result = newCanvas(width, height);
  const context = result.getContext('2d');
  // Sixteen stamps, 22.5 degrees apart, on a circle of radius `thickness`. At 3 pixels the extra
  // stamp after the loop reaches 4.5 down, and the picture goes on last to cover the ink inside.
  for (let i = 0; i < 16; i++)
    context.drawImage(silhouette, Math.cos((i / 8) * Math.PI) * thickness, Math.sin((i / 8) * Math.PI) * thickness);
  context.drawImage(silhouette, 0, thickness * 1.5);
  context.drawImage(picture, 0, 0);
  return result;
}
