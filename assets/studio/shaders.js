/** The shaders of the studio: the surface of every model, and the full-screen steps that turn its light into a picture. */
import * as THREE from 'three';

/**
 * Value noise: `hash3` turns each lattice point into a number from 0 up to 1, and `noise3` blends
 * the eight corners of the cell round `x`. The curve `f * f * (3. - 2. * f)` is flat at both ends,
 * so neighbouring cells meet without a visible crease.
 */
const NOISE = `
float hash3(vec3 p) { p = fract(p * .3183 + .1); p *= 17.; return fract(p.x * p.y * p.z * (p.x + p.y + p.z)); }
float noise3(vec3 x) {
  vec3 i = floor(x), f = fract(x);
  f = f * f * (3. - 2. * f);
  return mix(
    mix(mix(hash3(i), hash3(i + vec3(1, 0, 0)), f.x), mix(hash3(i + vec3(0, 1, 0)), hash3(i + vec3(1, 1, 0)), f.x), f.y),
    mix(mix(hash3(i + vec3(0, 0, 1)), hash3(i + vec3(1, 0, 1)), f.x), mix(hash3(i + vec3(0, 1, 1)), hash3(i + vec3(1, 1, 1)), f.x), f.y),
    f.z);
}`;

/* Roughness, metal and glow come from the vertex; grain breaks up flat colour; a pale rim lifts the silhouette. */
const GRAIN = `
  float grain = noise3(vPlace * uGrainScale) * .6 + noise3(vPlace * uGrainScale * 3.1) * .4;
  diffuseColor.rgb *= 1. + (grain - .5) * 2. * uGrain;`;
/**
 * The first line assigns instead of adding, so the glow is the vertex colour times a strength
 * between `vSurface.z` by day and `vSurface.w` by night. `normal` is in view space: where it
 * points at the camera the rim is 0, at `normal.z` .5 it is .125, and at the silhouette 1. Turning
 * it back into world space lets faces that look up keep the whole rim, and those that look down
 * .35 of it.
 */
const GLOW_AND_RIM = `
  totalEmissiveRadiance = vColor.rgb * mix(vSurface.z, vSurface.w, uNight);
  float rim = pow(1. - clamp(normal.z, 0., 1.), 3.);
  vec3 facing = inverseTransformDirection(normal, viewMatrix);
  totalEmissiveRadiance += vec3(.5, .65, .9) * uRim * rim * (.35 + .65 * clamp(facing.y * .5 + .5, 0., 1.)) * (diffuseColor.rgb * .8 + .06);`;

/** The one material of everything; with a picture it shows that on whatever looks forward. */
export function surfaceMaterial(shared, { glass = false, picture = null, area = [0, 0, 1, 1] } = {}) {
  // Glass leaves the depth buffer alone, so that it does not hide what is drawn after it and lies
  // behind it. Solid surfaces show and cast shadows from both sides, so thin or open shapes need
  // no back faces.
  const material = new THREE.MeshStandardMaterial(
    glass
      ? { vertexColors: true, transparent: true, depthWrite: false }
      : { vertexColors: true, side: THREE.DoubleSide, shadowSide: THREE.DoubleSide },
  );
  // Three calls this before it resolves the `#include` markers, which is why they can be replaced
  // by name here. `replace` leaves the text as it is when a marker is not found, so a misspelt one
  // raises no error at this point.
  material.onBeforeCompile = (shader) => {
    // Only references are copied: a new `.value` in `shared` reaches the materials built with it
    // without a recompile. It has to bring `uNight`, `uRim`, `uGrain` and `uGrainScale`, which the
    // fragment shader declares below.
    Object.assign(shader.uniforms, shared);
    // The two octaves weigh .6 and .4, so the grain stays between 0 and 1, and colour is
    // multiplied by 1 - `uGrain` to 1 + `uGrain`. With .06 that is .94 to 1.06.
    let paint = GRAIN;
    let extra = '';
    if (picture) {
      shader.uniforms.uPicture = { value: picture };
      // Corner x and y, then width and height, in the model's own units. With `[-1, -1, 2, 2]` the
      // model's origin falls on `spot` (.5, .5), the middle of the picture.
      shader.uniforms.uArea = { value: new THREE.Vector4(...area) };
      extra = 'uniform sampler2D uPicture; uniform vec4 uArea;';
      // `front` is 0 for sides and back, rises as the model's own normal turns to +z, and the two
      // `step` calls cut it off outside the area. The place is taken before the model matrix, so
      // the picture moves and turns with its model. Grain comes last and therefore covers the
      // picture too.
      paint = `
  vec2 spot = (vOwnPlace.xy - uArea.xy) / uArea.zw;
  float front = smoothstep(.02, .2, vOwnNormal.z) * step(0., min(spot.x, spot.y)) * step(max(spot.x, spot.y), 1.);
  diffuseColor.rgb = mix(diffuseColor.rgb, texture2D(uPicture, spot).rgb, front);${GRAIN}`;
    }
    // One string serves both shaders, because a varying must be declared with the same type on
    // either side.
    const varyings = 'varying vec4 vSurface; varying vec3 vPlace, vOwnPlace, vOwnNormal;';
    // Geometry must bring a four-part `surface` attribute: roughness, metal (opacity for glass),
    // glow by day, glow by night. `vPlace` is in world space, so the grain keeps its size on a
    // scaled model.
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', `#include <common>\nattribute vec4 surface; ${varyings}`)
      .replace(
        '#include <begin_vertex>',
        '#include <begin_vertex>\nvSurface = surface; vOwnPlace = position; vOwnNormal = normal; vPlace = (modelMatrix * vec4(position, 1.)).xyz;',
      );
    // The replaced chunks must still declare `roughnessFactor` and `metalnessFactor`, since
    // Three's later lighting code reads them. Glow and rim take the emissive slot because `normal`
    // is already computed there; the braces round them keep `rim` and `facing` from clashing with
    // other names.
    shader.fragmentShader = shader.fragmentShader
      .replace(
        '#include <common>',
        `#include <common>\n${varyings}${extra} uniform float uNight, uRim, uGrain, uGrainScale;${NOISE}`,
      )
      .replace('#include <color_fragment>', `#include <color_fragment>${paint}`)
      .replace('#include <roughnessmap_fragment>', 'float roughnessFactor = vSurface.x;')
      .replace(
        '#include <metalnessmap_fragment>',
        glass ? 'float metalnessFactor = 0.; diffuseColor.a = vSurface.y;' : 'float metalnessFactor = vSurface.y;',
      )
      .replace('#include <emissivemap_fragment>', `{${GLOW_AND_RIM}}`);
  };
  // Three's default key is the source text of `onBeforeCompile`, which is the same for all
  // variants here, so without this one they could share a wrong program. Two different pictures
  // may share `painted`, as the picture is only a uniform.
  material.customProgramCacheKey = () => (picture ? 'painted' : glass ? 'glass' : 'solid');
  return material;
}

/**
 * The position goes out as clip coordinates, so the camera has no influence; the mesh must run
 * from -1 to 1 to fill the target.
 */
const FULL_SCREEN = 'varying vec2 spot; void main() { spot = uv; gl_Position = vec4(position.xy, 0., 1.); }';

/**
 * With `adding`, colour and alpha are both summed onto the target; otherwise the result overwrites
 * it. The summed alpha is what the colour step divides by: a surface that covers a pixel in three
 * of four passes of weight .25 gives .75 of its colour and alpha .75, hence its full colour again.
 */
function fullScreen(fragmentShader, uniforms, adding = false) {
  return new THREE.ShaderMaterial({
    vertexShader: FULL_SCREEN,
    fragmentShader: `varying vec2 spot; ${fragmentShader}`,
    uniforms,
    depthTest: false,
    depthWrite: false,
    transparent: true,
    blending: adding ? THREE.CustomBlending : THREE.NoBlending,
    blendSrc: THREE.OneFactor,
    blendDst: THREE.OneFactor,
    blendSrcAlpha: THREE.OneFactor,
    blendDstAlpha: THREE.OneFactor,
  });
}

/** Adds one pass to the sum of light. */
export const addPass = () =>
  fullScreen(
    'uniform sampler2D pass; uniform float weight; void main() { vec4 c = texture2D(pass, spot); gl_FragColor = vec4(min(c.rgb, vec3(6.)), c.a) * weight; }',
    { pass: { value: null }, weight: { value: 1 } },
    true,
  );

/** Normal and depth of every pixel, for the edges. */
export const shapeMaterial = () =>
  new THREE.ShaderMaterial({
    side: THREE.DoubleSide,
    vertexShader:
      'varying vec3 n; varying float z; void main() { n = normalMatrix * normal; vec4 p = modelViewMatrix * vec4(position, 1.); z = p.z; gl_Position = projectionMatrix * p; }',
    fragmentShader:
      'varying vec3 n; varying float z; void main() { vec3 m = normalize(n); gl_FragColor = vec4(gl_FrontFacing ? m : -m, z); }',
  });

/** An empty picture of shapes: facing us, far away. */
export const emptyShapes = () => fullScreen('void main() { gl_FragColor = vec4(0., 0., 1., -1000.); }', {});

/** Finds ridges (red), creases (green), contours (blue) and what is solid at all (alpha). */
export const findEdges = (shapes, width, height) =>
  fullScreen(
    `uniform sampler2D shapes; uniform vec2 pixel, haze; uniform float weight, contourStep;
vec4 near(float x, float y) { return texture2D(shapes, spot + vec2(x, y) * pixel); }
void main() {
  vec4 c = near(0., 0.), up = near(0., 1.), down = near(0., -1.), left = near(-1., 0.), right = near(1., 0.);
  float farthest = min(min(up.w, down.w), min(left.w, right.w)), nearest = max(max(up.w, down.w), max(left.w, right.w));
  bool solid = c.w > -900.;
  float contour = solid ? smoothstep(contourStep, contourStep * 2., c.w - farthest - abs(nearest - c.w)) : 0.;
  float bend = (up.y - down.y) + (right.x - left.x);
  if (!solid || max(c.w - farthest, nearest - c.w) > contourStep * .8) bend = 0.;
  float clear = 1. - smoothstep(haze.x, haze.y, -c.w);
  gl_FragColor = vec4(vec3(clamp(bend, 0., 1.), clamp(-bend, 0., 1.), contour) * clear, solid ? 1. : 0.) * weight;
}`,
    {
      shapes: { value: shapes },
      pixel: { value: new THREE.Vector2(1 / width, 1 / height) },
      haze: { value: new THREE.Vector2(1e4, 2e4) },
      weight: { value: 1 },
      contourStep: { value: 0.12 },
    },
    true,
  );

/** The colour step: light and edges in, the finished picture out. */
export const finishPicture = (light, edges) =>
  fullScreen(
    `uniform sampler2D light, edges; uniform float exposure, ridge, crease, contour, saturation, contrast, fade;
/* Rolls bright colours off without turning them white or grey. */
vec3 rollOff(vec3 c) {
  float start = .76, low = min(c.r, min(c.g, c.b));
  c -= low < .08 ? low - 6.25 * low * low : .04;
  float peak = max(c.r, max(c.g, c.b));
  if (peak < start) return c;
  float room = 1. - start, newPeak = 1. - room * room / (peak + room - start);
  return mix(c * newPeak / peak, vec3(newPeak), 1. - 1. / (.15 * (peak - newPeak) + 1.));
}
void main() {
  vec4 sum = texture2D(light, spot), edge = texture2D(edges, spot);
  vec3 c = sum.a > .001 ? sum.rgb / sum.a : vec3(0.);
  c *= exposure * (1. + ridge * edge.x) * (1. - crease * edge.y);
  c = mix(c, c * vec3(.22, .17, .30), contour * edge.z);
  c = rollOff(c);
  c = mix(vec3(dot(c, vec3(.2126, .7152, .0722))), c, saturation);
  c = pow(max(c, 0.), vec3(1. / 2.2));
  float bright = dot(c, vec3(.3, .59, .11));
  c = mix(c, c * c * (3. - 2. * c), contrast);
  c *= mix(vec3(.95, .97, 1.06), vec3(1.02, 1., .97), smoothstep(.1, .8, bright));
  vec2 border = min(spot, 1. - spot);
  float inside = fade > 0. ? smoothstep(0., fade, min(border.x, border.y)) : 1.;
  float shadow = smoothstep(.05, .62, sum.a) * .62 * inside;
  float alpha = max(min(edge.w, sum.a), shadow);
  gl_FragColor = vec4(clamp(c, 0., 1.) * alpha, alpha);
}`,
    {
      light: { value: light },
      edges: { value: edges },
      exposure: { value: 1 },
      ridge: { value: 0 },
      crease: { value: 0 },
      contour: { value: 0 },
      saturation: { value: 1 },
      contrast: { value: 0 },
      fade: { value: 0 },
    },
  );

/** What still shines with every light off. */
export const showGlow = (pass) =>
  fullScreen(
    'uniform sampler2D pass; void main() { vec3 c = pow(min(texture2D(pass, spot).rgb, 1.), vec3(.4545)); gl_FragColor = vec4(c, max(c.r, max(c.g, c.b))); }',
    { pass: { value: pass } },
  );
