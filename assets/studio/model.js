/**
 * A model under construction: solids are added with plain numbers and become one mesh, so that a whole building is one
 * draw call. Colour, roughness, metal and glow travel with every vertex.
 *
 * Axes: y is up; the visible faces of a town building look to +z (left on the picture) and +x (right). One unit is one
 * step of the town's grid. Unless a method says otherwise, x and z are the middle of a solid and y is its foot.
 *
 * Every solid ends with a paint (`palette.js`) and may take a last record with more of its look:
 * `rough`, `metal`, `glow` (by day), `night` (glow by night), `glass` (with its `opacity`), `foot` (another colour at its foot),
 * `shade` (how much darker the foot is), `bevel`, `sides`.
 */
import * as THREE from 'three';
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js';
import { linear, tone } from './palette.js';
import { random } from './numbers.js';
import { surfaceOf } from './fields.js';

const { Vector3, Matrix4, Matrix3, Quaternion, Euler } = THREE;
const RAD = Math.PI / 180;
const UP = new Vector3(0, 1, 0);

const bucket = () => ({ position: [], normal: [], colour: [], surface: [], index: [] });

export class Model {
  constructor() {
    this.solid = bucket();
    this.glass = bucket();
    /** Solids that carry a painted picture, such as faces: `{ geometry, picture, area }`. */
    this.painted = [];
    this.stack = [new Matrix4()];
  }

  get place() {
    return this.stack[this.stack.length - 1];
  }

  /**
   * Draws something in its own place: `m.at(x, y, z, { turn, pitch, roll, scale }, draw)`, angles in degrees. `turn` goes
   * round the upright axis, `pitch` tips forward (+z), `roll` to the side. The record may be left out.
   */
  at(x, y, z, move, draw) {
    if (typeof move === 'function') return this.at(x, y, z, {}, move);
    const { turn = 0, pitch = 0, roll = 0, scale = 1 } = move;
    const spin = new Quaternion().setFromEuler(new Euler(pitch * RAD, turn * RAD, roll * RAD, 'YXZ'));
    const size = Array.isArray(scale) ? new Vector3(...scale) : new Vector3(scale, scale, scale);
    this.stack.push(this.place.clone().multiply(new Matrix4().compose(new Vector3(x, y, z), spin, size)));
    draw(this);
    this.stack.pop();
    return this;
  }

  /** Repeats something `count` times round the upright axis; `draw(i)` sees each copy's front at +z. */
  around(x, y, z, count, draw, first = 0) {
    for (let i = 0; i < count; i++) this.at(x, y, z, { turn: first + (i * 360) / count }, () => draw(i));
    return this;
  }

  /** Adds any geometry; its own vertex colours, when it has some, win over the paint. */
  add(geometry, paint, look = {}) {
    const {
      rough = 0.72,
      metal = 0,
      glow = 0,
      night = glow,
      glass,
      foot,
      shade = 0.2,
      opacity = 0.42,
    } = {
      ...(paint.colour ? paint : {}),
      ...look,
    };
    const into = glass ? this.glass : this.solid;
    const first = into.position.length / 3;
    const { position, normal, color } = geometry.attributes;
    const normalPlace = new Matrix3().getNormalMatrix(this.place);
    geometry.computeBoundingBox();
    const low = geometry.boundingBox.min.y;
    const height = Math.max(1e-5, geometry.boundingBox.max.y - low);
    const top = linear(paint);
    const bottom = foot ? linear(foot) : top;
    const v = new Vector3();
    for (let i = 0; i < position.count; i++) {
      v.fromBufferAttribute(position, i);
      const t = (v.y - low) / height;
      const light = 1 - shade + shade * 1.3 * t;
      v.applyMatrix4(this.place);
      into.position.push(v.x, v.y, v.z);
      v.fromBufferAttribute(normal, i).applyMatrix3(normalPlace).normalize();
      into.normal.push(v.x, v.y, v.z);
      for (let k = 0; k < 3; k++)
        into.colour.push((color ? color.getComponent(i, k) : bottom[k] + (top[k] - bottom[k]) * t) * light);
      /* Glass has no metal: that place holds how solid it looks. */
      into.surface.push(rough, glass ? opacity : metal, glow, night);
    }
    const count = geometry.index ? geometry.index.count : position.count;
    const mirrored = this.place.determinant() < 0;
    for (let i = 0; i < count; i += 3) {
      const [a, b, c] = [i, i + 1, i + 2].map((n) => first + (geometry.index ? geometry.index.getX(n) : n));
      into.index.push(a, mirrored ? c : b, mirrored ? b : c);
    }
    return this;
  }

  /** A box `w` wide (x), `h` high and `d` deep (z), with soft edges. */
  box(x, y, z, w, h, d, paint, look = {}) {
    const bevel = Math.min(look.bevel ?? 0.045, w * 0.49, h * 0.49, d * 0.49);
    const geometry = bevel < 0.004 ? new THREE.BoxGeometry(w, h, d) : new RoundedBoxGeometry(w, h, d, 1, bevel);
    return this.add(geometry.translate(x, y + h / 2, z), paint, look);
  }

  /**
   * A solid turned on a lathe; `profile` lists `[radius, height]` from foot to top. Up to 8 sides stay flat; `smooth`
   * rounds the profile itself.
   */
  lathe(x, y, z, profile, paint, look = {}) {
    const { sides = 16, smooth = false } = look;
    const flat = sides <= 8 && !smooth;
    const steps = profile.slice(1).map(([r, h], i) => {
      const length = Math.hypot(h - profile[i][1], profile[i][0] - r) || 1;
      return [(h - profile[i][1]) / length, (profile[i][0] - r) / length];
    });
    const normalAt = (point, step) => {
      if (!smooth) return steps[step];
      const [a, b] = [steps[point - 1] ?? steps[point], steps[point] ?? steps[point - 1]];
      const length = Math.hypot(a[0] + b[0], a[1] + b[1]) || 1;
      return [(a[0] + b[0]) / length, (a[1] + b[1]) / length];
    };
    const positions = [];
    const normals = [];
    const index = [];
    for (let s = 0; s < steps.length; s++) {
      const [[r0, h0], [r1, h1]] = [profile[s], profile[s + 1]];
      const [n0, n1] = [normalAt(s, s), normalAt(s + 1, s)];
      for (let i = 0; i < sides; i++) {
        const [a0, a1] = [i + 0.5, i + 1.5].map((n) => (n / sides) * Math.PI * 2);
        const k = positions.length / 3;
        for (const [angle, r, h, n] of [
          [a0, r0, h0, n0],
          [a1, r0, h0, n0],
          [a1, r1, h1, n1],
          [a0, r1, h1, n1],
        ]) {
          positions.push(Math.sin(angle) * r, h, Math.cos(angle) * r);
          const facing = flat ? (a0 + a1) / 2 : angle;
          normals.push(Math.sin(facing) * n[0], n[1], Math.cos(facing) * n[0]);
        }
        index.push(k, k + 1, k + 2, k, k + 2, k + 3);
      }
    }
    const geometry = new THREE.BufferGeometry();
    geometry.setAttribute('position', new THREE.Float32BufferAttribute(positions, 3));
    geometry.setAttribute('normal', new THREE.Float32BufferAttribute(normals, 3));
    geometry.setIndex(index);
    return this.add(geometry.translate(x, y, z), paint, look);
  }

  /** An upright cylinder of radius `r`; `top` is its radius at the top when that differs. */
  drum(x, y, z, r, h, paint, look = {}) {
    const { top = r } = look;
    const edge = Math.min(look.bevel ?? 0.035, h * 0.4, top * 0.4);
    const belowEdge = top + ((r - top) * edge) / h;
    const profile = [
      [0, 0],
      [r, 0],
      [belowEdge, h - edge],
      [top - edge, h],
      [0, h],
    ];
    return this.lathe(x, y, z, profile, paint, look);
  }

  cone(x, y, z, r, h, paint, look = {}) {
    return this.lathe(
      x,
      y,
      z,
      [
        [r * 0.9, 0],
        [r, 0.03],
        [0, h],
      ],
      paint,
      { sides: 8, ...look },
    );
  }

  dome(x, y, z, r, h, paint, look = {}) {
    const profile = Array.from({ length: 9 }, (_, i) => [
      Math.cos((i / 16) * Math.PI) * r,
      Math.sin((i / 16) * Math.PI) * h,
    ]);
    return this.lathe(x, y, z, profile, paint, { sides: 20, smooth: true, ...look });
  }

  /** A ball round its middle `y`; `r` may be `[rx, ry, rz]`. Fewer than 9 sides make it a cut stone. */
  ball(x, y, z, r, paint, look = {}) {
    const { sides = 20 } = look;
    let geometry = new THREE.SphereGeometry(1, sides, Math.max(5, Math.round(sides * 0.7)));
    geometry.scale(...(Array.isArray(r) ? r : [r, r, r]));
    if (sides < 9) geometry = geometry.toNonIndexed();
    geometry.computeVertexNormals();
    return this.add(geometry.translate(x, y, z), paint, look);
  }

  /** A rough lump round its middle `y`: rocks, bushes, tree tops. `lumps` 0 is coarse, 1 finer, 2 soft. */
  rock(x, y, z, r, paint, seed = 1, look = {}) {
    const { lumps = 1, jagged = 0.3 } = look;
    const geometry = new THREE.IcosahedronGeometry(1, lumps);
    const next = random(seed);
    const seen = new Map();
    const { position } = geometry.attributes;
    for (let i = 0; i < position.count; i++) {
      const corner = [position.getX(i), position.getY(i), position.getZ(i)];
      const key = corner.map((value) => value.toFixed(3)).join();
      if (!seen.has(key)) seen.set(key, 1 - jagged * next());
      position.setXYZ(i, ...corner.map((value) => value * seen.get(key)));
    }
    geometry.scale(...(Array.isArray(r) ? r : [r, r, r]));
    geometry.computeVertexNormals();
    return this.add(geometry.translate(x, y, z), paint, { rough: 0.9, ...look });
  }

  /** A ring lying flat round its middle `y`; `upright` stands it up facing +z; `arc` in degrees leaves a part of it. */
  ring(x, y, z, radius, thickness, paint, look = {}) {
    const { sides = 28, arc = 360, upright = false } = look;
    const geometry = new THREE.TorusGeometry(radius, thickness, 8, sides, arc * RAD);
    if (!upright) geometry.rotateX(Math.PI / 2);
    return this.add(geometry.translate(x, y, z), paint, { shade: 0.1, ...look });
  }

  /** A round beam from point to point; `end` is its radius at the second one. */
  beam(from, to, r, paint, look = {}) {
    const start = new Vector3(...from);
    const way = new Vector3(...to).sub(start);
    const length = way.length();
    const spin = new Quaternion().setFromUnitVectors(UP, way.normalize());
    this.stack.push(this.place.clone().multiply(new Matrix4().compose(start, spin, new Vector3(1, 1, 1))));
    this.drum(0, 0, 0, r, length, paint, { sides: 8, shade: 0.05, bevel: 0.01, top: look.end ?? r, ...look });
    this.stack.pop();
    return this;
  }

  /** A plate cut along an outline of `[x, y]` points, `depth` thick, its middle at z = 0; `holes` are outlines too. */
  plate(outline, depth, paint, look = {}) {
    const bevel = Math.min(look.bevel ?? 0.03, depth * 0.45);
    const shape = new THREE.Shape(outline.map(([x, y]) => new THREE.Vector2(x, y)));
    for (const hole of look.holes ?? [])
      shape.holes.push(new THREE.Path(hole.map(([x, y]) => new THREE.Vector2(x, y))));
    const geometry = new THREE.ExtrudeGeometry(shape, {
      depth: Math.max(0.001, depth - 2 * bevel),
      bevelEnabled: bevel > 0,
      bevelSize: bevel,
      bevelOffset: -bevel,
      bevelThickness: bevel,
      bevelSegments: 1,
    });
    return this.add(geometry.translate(0, 0, bevel - depth / 2), paint, look);
  }

  /** A roof of two slopes in overlapping rows, the ridge along z, or along x with `alongX`. */
  gable(x, y, z, w, h, d, paint, look = {}) {
    const slope = Math.hypot(w / 2, h);
    const { rows = Math.max(3, Math.round(slope / 0.17)) } = look;
    const lean = Math.atan2(h, w / 2) / RAD;
    return this.at(x, y, z, { turn: look.alongX ? 90 : 0 }, () => {
      this.plate(
        [
          [-w / 2, 0],
          [w / 2, 0],
          [0, h],
        ],
        d,
        paint,
        { bevel: 0.035, ...look },
      );
      if (paint.glass || rows === 0) return;
      for (const side of [-1, 1])
        for (let i = 0; i < rows; i++) {
          const t = (i + 0.5) / rows;
          const tile = tone(paint, 0.86 + 0.2 * t + (i % 2 ? 0.05 : 0));
          this.at(((side * w) / 2) * (1 - t) * 1.02, h * t, 0, { roll: -side * (lean - 5) }, () =>
            this.box(0, -0.005, 0, (slope / rows) * 1.1, 0.05, d + 0.05, tile, { bevel: 0.014, shade: 0.05 }),
          );
        }
      this.box(0, h - 0.005, 0, 0.1, 0.07, d + 0.1, tone(paint, 0.7), { bevel: 0.02 });
    });
  }

  /** A roof of four slopes in overlapping rows; `flat` is the share of the plan that stays at the top. */
  hip(x, y, z, w, h, d, paint, look = {}) {
    const { flat = 0.25, rows = Math.max(2, Math.round(Math.hypot(w / 2, h) / 0.18)) } = look;
    for (let row = 0; row < rows; row++) {
      const [t0, t1] = [row / rows, (row + 1) / rows];
      const [low, high] = [t0, t1].map((t) => 1 - (1 - flat) * t);
      const lip = row ? 0.025 : 0;
      const [a, b, e, f] = [(w / 2) * low + lip, (d / 2) * low + lip, (w / 2) * high, (d / 2) * high];
      const step = h / rows;
      const corners = [
        [-a, 0, -b],
        [a, 0, -b],
        [a, 0, b],
        [-a, 0, b],
        [-e, step, -f],
        [e, step, -f],
        [e, step, f],
        [-e, step, f],
      ];
      const faces = [
        [3, 2, 6, 7],
        [2, 1, 5, 6],
        [1, 0, 4, 5],
        [0, 3, 7, 4],
        [7, 6, 5, 4],
      ];
      const positions = faces.flatMap(([i, j, k, l]) => [i, j, k, i, k, l].flatMap((corner) => corners[corner]));
      const geometry = new THREE.BufferGeometry();
      geometry.setAttribute('position', new THREE.Float32BufferAttribute(positions, 3));
      geometry.computeVertexNormals();
      const tile = tone(paint, 0.84 + 0.24 * t1 + (row % 2 ? 0.04 : 0));
      this.add(geometry.translate(x, y + step * row, z), tile, { ...look, shade: 0.12 });
    }
    if (flat < 0.3)
      for (const [sx, sz] of [
        [1, 1],
        [-1, 1],
        [1, -1],
      ]) {
        const foot = [x + (sx * w) / 2, y + 0.02, z + (sz * d) / 2];
        const top = [x + ((sx * w) / 2) * flat, y + h + 0.01, z + ((sz * d) / 2) * flat];
        this.beam(foot, top, 0.032, tone(paint, 0.72), { sides: 6 });
      }
    return this;
  }

  crystal(x, y, z, r, h, paint, look = {}) {
    const profile = [
      [r * 0.55, 0],
      [r, h * 0.25],
      [r * 0.8, h * 0.68],
      [0, h],
    ];
    return this.lathe(x, y, z, profile, paint, { sides: 6, rough: 0.2, glow: 0.22, night: 0.9, shade: 0.5, ...look });
  }

  /**
   * A soft body out of a distance field (`fields.js`) between the corners `low` and `high`; `step` is the mesh's fineness.
   * `tint(x, y, z, nx, ny, nz)` may colour it by place: a paint, or a factor on its own one.
   */
  body(field, low, high, step, paint, look = {}) {
    const geometry = surfaceOf(field, low, high, step);
    if (look.tint) {
      const { position, normal } = geometry.attributes;
      const base = linear(paint);
      const colours = [];
      for (let i = 0; i < position.count; i++) {
        const place = [position, normal].flatMap((list) => [list.getX(i), list.getY(i), list.getZ(i)]);
        const tint = look.tint(...place);
        colours.push(...(typeof tint === 'number' ? base.map((channel) => channel * tint) : linear(tint)));
      }
      geometry.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
    }
    return this.add(geometry, paint, { shade: 0.08, ...look });
  }

  /**
   * A body whose front carries a picture: `picture` is a canvas laid over `area` = `[left, bottom, width, height]` of the
   * body's own x and y, wherever its surface looks forward.
   */
  paintedBody(field, low, high, step, paint, picture, area) {
    const part = new Model();
    part.stack = [new Matrix4()];
    part.body(field, low, high, step, paint, { rough: 0.62, shade: 0 });
    this.painted.push({ part, picture, area, place: this.place.clone() });
    return this;
  }
}

/** A bucket of a model as one geometry. */
export function geometryOf({ position, normal, colour, surface, index }) {
  const geometry = new THREE.BufferGeometry();
  geometry.setAttribute('position', new THREE.Float32BufferAttribute(position, 3));
  geometry.setAttribute('normal', new THREE.Float32BufferAttribute(normal, 3));
  geometry.setAttribute('color', new THREE.Float32BufferAttribute(colour, 3));
  geometry.setAttribute('surface', new THREE.Float32BufferAttribute(surface, 4));
  geometry.setIndex(index);
  return geometry;
}
