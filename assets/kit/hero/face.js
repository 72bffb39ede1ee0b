/** A face painted flat on a canvas, from a description; the head carries it where its surface looks forward. */
import { linear, mix } from '../../studio/palette.js';
import { random } from '../../studio/numbers.js';

/** The part of the head that the picture covers: left, bottom, width, height. */
export const FACE_AREA = [-1.2, -1.35, 2.4, 2.4];
/**
 * The picture is square like FACE_AREA, so one unit of the head is about 427 pixels both ways. An
 * area with unequal sides would stretch circles into ellipses.
 */
const PIXELS = 1024;
const INK = '#2a1820';
const WHITE = '#fffaf0';

/**
 * Paints from the bottom up: skin, then eyes and brows, then marks, and last a veil or a mouth.
 * Later layers cover earlier ones, so the order matters: a veil hides the lower part of stubble,
 * scars and war paint.
 */
export function paintFace({ skin, hair, face }) {
  const canvas = Object.assign(document.createElement('canvas'), { width: PIXELS, height: PIXELS });
  const pen = canvas.getContext('2d');
  const [left, bottom, width, height] = FACE_AREA;
  pen.fillStyle = skin;
  pen.fillRect(0, 0, PIXELS, PIXELS);
  // From here on, coordinates, radii and line widths are in units of the head with y pointing up.
  // The point (-1.2, -1.35) lands at the bottom left pixel, and (0, 0) at (512, 448). The fill
  // above comes first because it counts in pixels.
  pen.setTransform(
    PIXELS / width,
    0,
    0,
    -PIXELS / height,
    (-left * PIXELS) / width,
    ((bottom + height) * PIXELS) / height,
  );
  pen.lineCap = 'round';

  // A soft ellipse: a unit circle stretched by `rx` and `ry`, fading from `strength` to nothing at
  // its rim. `colour` has to be of the form #rrggbb, because two digits of alpha are appended to
  // it.
  const soft = (x, y, rx, ry, colour, strength) => {
    pen.save();
    pen.translate(x, y);
    pen.scale(rx, ry);
    const blend = pen.createRadialGradient(0, 0, 0, 0, 0, 1);
    blend.addColorStop(0, colour);
    blend.addColorStop(1, `${colour}00`);
    pen.globalAlpha = strength;
    pen.fillStyle = blend;
    pen.beginPath();
    // An end angle of 7 is more than a full turn of 6.28, so the circle closes. The other round
    // shapes here do the same.
    pen.arc(0, 0, 1, 0, 7);
    pen.fill();
    pen.restore();
  };

  paintSkin(pen, soft, skin, hair, face);
  for (const side of [-1, 1]) {
    pen.save();
    pen.translate(side * (face.eyeGap ?? 0.4), -0.03);
    // Flips the frame for the left eye, so eye and brow are drawn once with +x pointing outwards.
    // `side` is still passed on for what must not be mirrored.
    pen.scale(side, 1);
    if (face.closed) paintClosedEye(pen, face);
    else paintEye(pen, side, skin, face);
    paintBrow(pen, side, hair, face);
    pen.restore();
  }
  paintMarks(pen, skin, face);
  if (face.veil) paintVeil(pen, face.veil);
  else paintMouth(pen, soft, skin, face);
  return canvas;
}

function paintSkin(pen, soft, skin, hair, face) {
  const warm = face.blush ?? mix(skin, '#e8432f', 0.5);
  const shadow = mix(skin, '#5a1c30', 0.45);
  /* Dark skin shows a blush less. */
  const [red, green, blue] = linear(skin);
  // A sum of 0.4 gives a strength of 0.42; from a sum of 1 upwards it stays at 0.75.
  const flush = 0.2 + 0.55 * Math.min(1, red + green + blue);
  for (const side of [-1, 1]) {
    soft(side * 0.6, -0.38, 0.32, 0.22, warm, flush);
    soft(side * 0.38, 0.12, 0.36, 0.2, shadow, 0.22);
    soft(side * 1, -0.25, 0.26, 0.9, shadow, 0.25);
  }
  soft(0, -0.28, 0.17, 0.13, warm, flush * 0.75);
  soft(0, -0.08, 0.08, 0.26, mix(skin, '#ffffff', 0.5), 0.3);
  soft(0, -0.8, 0.26, 0.07, shadow, 0.25);
  soft(0, 0.6, 0.6, 0.35, mix(skin, '#ffffff', 0.5), 0.22);
  if (face.stubble)
    for (const side of [-1, 0, 1]) soft(side * 0.42, -0.82, 0.55, 0.42, mix(skin, hair.colour, 0.6), 0.4);
  if (face.freckles) {
    // The fixed seed gives every freckled face the same pattern. Odd and even turns alternate
    // between the cheeks, twelve dots on each.
    const next = random(5);
    pen.fillStyle = mix(skin, '#7a2f1a', 0.5);
    pen.globalAlpha = 0.6;
    for (let i = 0; i < 24; i++) {
      pen.beginPath();
      pen.arc((i % 2 ? 1 : -1) * (0.2 + next() * 0.5), -0.3 + (next() - 0.5) * 0.22, 0.016 + next() * 0.014, 0, 7);
      pen.fill();
    }
    // There is no save around the freckles, so the alpha must be put back or the eyes would come
    // out pale.
    pen.globalAlpha = 1;
  }
}

/* Drawn with +x towards the outer corner. */
function paintEye(pen, side, skin, face) {
  // `eye`, the iris colour, has no default and is needed for open eyes.
  const { eyeWidth: w = 0.265, eyeHeight: h = 0.225, tilt = 0.04, lid = 0.1, iris = 0.178, look = 0, eye } = face;
  // Heights of the control points, not of the eye. The upper curve reaches about 0.78 of its
  // control height: 0.225 * 1.3 * 0.78 is 0.228, close to `h`.
  const [top, bottom] = [h * 1.3, h * 1.1];
  const outline = () => {
    pen.beginPath();
    pen.moveTo(-w, -tilt);
    pen.bezierCurveTo(-w * 0.75, top, w * 0.6, top * 1.08, w, tilt);
    pen.bezierCurveTo(w * 0.65, -bottom, -w * 0.6, -bottom, -w, -tilt);
  };
  outline();
  pen.save();
  // Keeps white, iris, shade and lid inside the eye until the restore below; the lashes come after
  // it because they reach beyond the outline.
  pen.clip();
  pen.fillStyle = face.sclera ?? WHITE;
  pen.fillRect(-1, -1, 2, 2);
  // Multiplying by `side` undoes the mirroring, so both eyes look the same way. The 0.012 draws
  // each iris a little towards the nose.
  const middle = look * side - 0.012;
  const disc = (x, y, r, colour) => {
    pen.fillStyle = colour;
    pen.beginPath();
    pen.arc(x, y, r, 0, 7);
    pen.fill();
  };
  /* The iris is dark above, under the lid, and bright below, where light comes through it. */
  const colours = pen.createLinearGradient(0, iris, 0, -iris);
  colours.addColorStop(0, mix(eye, '#10101c', 0.6));
  colours.addColorStop(0.5, eye);
  colours.addColorStop(1, mix(eye, '#ffffff', 0.45));
  disc(middle, 0, iris, mix(eye, '#10101c', 0.7));
  disc(middle, 0, iris * 0.87, colours);
  disc(middle, 0.005, iris * 0.46, '#14101c');
  const shade = pen.createLinearGradient(0, h, 0, -h * 0.1);
  shade.addColorStop(0, '#2a1830b0');
  shade.addColorStop(1, '#2a183000');
  pen.fillStyle = shade;
  pen.fillRect(-1, -1, 2, 2);
  if (lid > 0) {
    pen.fillStyle = mix(skin, '#5a1c30', 0.24);
    pen.beginPath();
    pen.moveTo(-1, 1);
    pen.lineTo(1, 1);
    // The lid's edge sinks by twice `lid`: 0.1 puts its ends at 0.8 of `h`, and 0.5 at the middle
    // of the eye. Zero or less paints no lid.
    pen.lineTo(1, h * (1 - lid * 2));
    pen.quadraticCurveTo(0, h * (1.12 - lid * 2), -1, h * (1 - lid * 2));
    pen.fill();
  }
  // `side` cancels the flip here, so the light falls from the same side in both eyes. A lower lid
  // pushes the glint down to keep it visible.
  disc(middle - side * 0.06, 0.065 - lid * 0.08, 0.052, '#ffffff');
  pen.globalAlpha = 0.7;
  disc(middle + side * 0.065, -0.075, 0.026, '#ffffff');
  pen.restore();

  // Flattens the upper lash line to follow the lid: the default 0.1 leaves 0.915 of the height.
  const open = 1 - lid * 0.85;
  pen.strokeStyle = face.lashColour ?? INK;
  pen.lineWidth = face.lashes ? 0.066 : 0.05;
  pen.beginPath();
  pen.moveTo(-w, -tilt);
  pen.bezierCurveTo(-w * 0.75, top * open, w * 0.6, top * 1.08 * open, w, tilt);
  pen.stroke();
  const line = (width, ...points) => {
    pen.lineWidth = width;
    pen.beginPath();
    pen.moveTo(...points[0]);
    // Three points make a curve with the second as its control; two make a straight stroke.
    if (points.length === 3) pen.quadraticCurveTo(...points[1], ...points[2]);
    else pen.lineTo(...points[1]);
    pen.stroke();
  };
  if (face.lashes) {
    line(0.055, [w * 0.82, h * 0.4 * open], [w * 1.36, h * 0.8]);
    line(0.035, [w * 0.98, tilt], [w * 1.34, h * 0.28]);
  }
  pen.strokeStyle = mix(skin, '#5a1c30', 0.5);
  line(0.018, [-w * 0.7, -bottom * 0.6], [0, -bottom * 1.02], [w * 0.8, -bottom * 0.42]);
  if (face.old) {
    line(0.022, [-w * 0.9, -bottom], [0, -bottom * 1.6], [w * 0.9, -bottom * 0.8]);
    line(0.022, [w * 1.25, 0.02], [w * 1.6, 0.07]);
    line(0.022, [w * 1.25, -0.05], [w * 1.58, -0.08]);
  }
}

/** Eyes shut by a broad smile. */
function paintClosedEye(pen, { eyeWidth: w = 0.26, lashColour = INK }) {
  pen.strokeStyle = lashColour;
  pen.lineWidth = 0.07;
  pen.beginPath();
  pen.moveTo(-w * 0.9, -0.05);
  // The control point lies above both ends, so the line arches to about y = 0.08. Of the eye's
  // measures only its width counts here.
  pen.quadraticCurveTo(0, 0.2, w * 0.95, -0.04);
  pen.stroke();
}

function paintBrow(pen, side, hair, face) {
  const { eyeWidth: w = 0.265, browWidth = 0.055, browAngle = 0, browHeight = 0, raised = 0 } = face;
  // `raised` lifts only the brow on the +x side, for a doubtful look.
  const y = 0.33 + browHeight + (side > 0 ? raised : 0);
  pen.fillStyle = face.browColour ?? mix(hair.colour, '#201018', 0.3);
  pen.beginPath();
  // A positive `browAngle` lowers the inner end and lifts the outer one: 0.1 moves them by -0.1
  // and +0.07. A negative one does the reverse. The brow is twice `browWidth` thick at the inner
  // end and runs to a point at the outer.
  pen.moveTo(-w * 0.95, y - browAngle - browWidth);
  pen.quadraticCurveTo(w * 0.25, y + 0.09, w * 1.25, y + browAngle * 0.7 - 0.03);
  pen.quadraticCurveTo(w * 0.35, y + 0.1 + browWidth * 2.1, -w * 0.95, y - browAngle + browWidth);
  pen.closePath();
  pen.fill();
}

/* `scar`: -1 or 1, the side; `warPaint`, `mark` and `cracks`: colours. */
function paintMarks(pen, skin, { scar, warPaint, mark, cracks, plaster }) {
  const shape = (colour, points) => {
    pen.fillStyle = colour;
    pen.beginPath();
    for (const [i, point] of points.entries()) pen[i ? 'lineTo' : 'moveTo'](...point);
    pen.fill();
  };
  // Strokes in whatever colour was set before, so callers set `strokeStyle` first; `shape` takes
  // its own.
  const line = (width, points) => {
    pen.lineWidth = width;
    pen.beginPath();
    for (const [i, point] of points.entries()) pen[i ? 'lineTo' : 'moveTo'](...point);
    pen.stroke();
  };
  if (warPaint)
    for (const side of [-1, 1]) {
      shape(warPaint, [
        [side * 0.36, -0.33],
        [side * 0.86, -0.22],
        [side * 0.84, -0.35],
        [side * 0.38, -0.44],
      ]);
      shape(warPaint, [
        [side * 0.42, -0.5],
        [side * 0.78, -0.43],
        [side * 0.74, -0.54],
        [side * 0.45, -0.59],
      ]);
    }
  if (scar) {
    pen.strokeStyle = mix(skin, '#ffe0d0', 0.65);
    // Two strokes with a gap from y = 0.27 to -0.3, so the scar seems to pass behind the eye.
    line(0.042, [
      [scar * 0.52, 0.52],
      [scar * 0.45, 0.27],
    ]);
    line(0.042, [
      [scar * 0.42, -0.3],
      [scar * 0.36, -0.54],
    ]);
  }
  if (mark) {
    shape(mark, [
      [0, 0.68],
      [0.08, 0.5],
      [0, 0.28],
      [-0.08, 0.5],
    ]);
    for (const side of [-1, 1]) {
      pen.beginPath();
      // The dots reuse the fill that `shape` has just set.
      pen.arc(side * 0.18, 0.5, 0.035, 0, 7);
      pen.fill();
    }
  }
  if (cracks)
    for (const side of [-1, 1])
      for (const [width, colour] of [
        [0.09, mix(cracks, '#a01808', 0.6)],
        [0.04, cracks],
      ]) {
        // Each crack is drawn twice, first broad and dark, then narrow in its own colour, which
        // leaves a dark rim. Swapping the two would bury the bright line.
        pen.strokeStyle = colour;
        line(width, [
          [side * 0.9, 0.05],
          [side * 0.74, -0.2],
          [side * 0.8, -0.34],
          [side * 0.58, -0.58],
        ]);
        line(width * 0.8, [
          [side * 0.74, -0.2],
          [side * 0.56, -0.3],
        ]);
        line(width * 0.8, [
          [side * 0.3, 0.85],
          [side * 0.22, 0.62],
          [side * 0.34, 0.5],
        ]);
      }
  if (plaster) {
    pen.save();
    // Always on the +x cheek. The rotation is in radians, about 20 degrees, and the save keeps it
    // from whatever is drawn next.
    pen.translate(0.6, -0.42);
    pen.rotate(0.35);
    pen.fillStyle = plaster;
    pen.beginPath();
    pen.roundRect(-0.17, -0.07, 0.34, 0.14, 0.06);
    pen.fill();
    pen.fillStyle = mix(plaster, '#8a4a30', 0.25);
    pen.fillRect(-0.055, -0.06, 0.11, 0.12);
    pen.restore();
  }
}

/** Cloth over nose and mouth. */
function paintVeil(pen, colour) {
  pen.fillStyle = colour;
  pen.beginPath();
  pen.moveTo(-1.2, -0.1);
  pen.quadraticCurveTo(-0.5, -0.34, 0, -0.17);
  pen.quadraticCurveTo(0.5, -0.34, 1.2, -0.1);
  // The cloth runs to the sides of FACE_AREA and past its bottom at -1.35, so no skin shows around
  // it.
  pen.lineTo(1.2, -1.4);
  pen.lineTo(-1.2, -1.4);
  pen.fill();
  pen.strokeStyle = mix(colour, '#100818', 0.3);
  pen.lineWidth = 0.03;
  for (const y of [-0.62, -0.86]) {
    pen.beginPath();
    pen.moveTo(-0.8, y + 0.22);
    pen.quadraticCurveTo(0, y - 0.12, 0.8, y + 0.22);
    pen.stroke();
  }
}

/**
 * How far the line's middle bends; below zero the corners rise. A smile at y = -0.6 has corners at
 * -0.519 and its control point at -0.708. Grin and laugh need no entry because they are painted
 * elsewhere.
 */
const CURVE = { firm: -0.015, smile: -0.09, smirk: -0.04, frown: 0.06 };

/* `mouth`: firm, smile, smirk, frown, grin (teeth on one side) or laugh (wide open). */
function paintMouth(pen, soft, skin, face) {
  const { mouth = 'firm', mouthWidth: w = 0.23, mouthHeight: y = -0.6 } = face;
  pen.strokeStyle = mix(skin, '#3a0c18', 0.8);
  if (mouth === 'grin' || mouth === 'laugh') return paintOpenMouth(pen, face, w, y);
  pen.fillStyle = face.lips ?? mix(skin, '#a02a35', 0.45);
  pen.beginPath();
  // With a lip colour the whole lip shape is filled; without one, only a faint ellipse hints at
  // the lower lip.
  if (face.lips) {
    pen.moveTo(-w * 0.9, y);
    pen.quadraticCurveTo(-w * 0.4, y + 0.09, 0, y + 0.05);
    pen.quadraticCurveTo(w * 0.4, y + 0.09, w * 0.9, y);
    pen.quadraticCurveTo(0, y - 0.22, -w * 0.9, y);
    pen.fill();
  } else {
    pen.globalAlpha = 0.45;
    pen.ellipse(0, y - 0.08, w * 0.55, 0.045, 0, 0, 7);
    pen.fill();
    pen.globalAlpha = 1;
  }
  const curve = CURVE[mouth];
  // A smirk lifts the +x corner by 0.112 and the other by 0.036; the other moods have level
  // corners.
  const corner = y - curve * (mouth === 'smirk' ? 2.8 : 0.9);
  pen.lineWidth = 0.044;
  pen.beginPath();
  pen.moveTo(-w, y - curve * 0.9);
  pen.quadraticCurveTo(0, y + curve * 1.2, w, corner);
  pen.stroke();
  soft(0, y - 0.2, 0.15, 0.04, mix(skin, '#5a1c30', 0.5), 0.35);
}

function paintOpenMouth(pen, { mouth }, w, y) {
  // A laugh widens the mouth by a quarter and drops its floor from 0.19 to 0.3 below `y`.
  const wide = mouth === 'laugh' ? 1.25 : 1;
  const deep = mouth === 'laugh' ? 0.3 : 0.19;
  pen.beginPath();
  pen.moveTo(-w * wide, y + 0.07);
  pen.quadraticCurveTo(0, y + 0.01, w * 1.1 * wide, y + 0.1);
  pen.quadraticCurveTo(w * 0.8, y - deep, 0, y - deep);
  pen.quadraticCurveTo(-w * 0.85, y - deep * 0.95, -w * wide, y + 0.07);
  pen.fillStyle = '#6a1626';
  pen.fill();
  pen.save();
  // Teeth and tongue are plain shapes larger than the opening; the clip trims them to it.
  pen.clip();
  pen.fillStyle = WHITE;
  pen.fillRect(-1, y - 0.06, 2, 0.2);
  pen.fillStyle = '#e0606e';
  pen.beginPath();
  pen.ellipse(0, y - deep - 0.01, 0.15, 0.085, 0, 0, 7);
  pen.fill();
  pen.restore();
  pen.lineWidth = 0.034;
  pen.stroke();
}
