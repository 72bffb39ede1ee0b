/** A face painted flat on a canvas, from a description; the head carries it where its surface looks forward. */
import { mix } from '../../studio/palette.js';
import { random } from '../../studio/numbers.js';

/** The part of the head that the picture covers: left, bottom, width, height. */
export const FACE_AREA = [-1.2, -1.35, 2.4, 2.4];
const PIXELS = 1024;

export function paintFace({ skin, hair, face }) {
  const canvas = Object.assign(document.createElement('canvas'), { width: PIXELS, height: PIXELS });
  const pen = canvas.getContext('2d');
  const [left, bottom, width, height] = FACE_AREA;
  pen.fillStyle = skin;
  pen.fillRect(0, 0, PIXELS, PIXELS);
  pen.setTransform(
    PIXELS / width,
    0,
    0,
    -PIXELS / height,
    (-left * PIXELS) / width,
    ((bottom + height) * PIXELS) / height,
  );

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
    pen.arc(0, 0, 1, 0, 7);
    pen.fill();
    pen.restore();
  };

  paintSkin(pen, soft, skin, hair, face);
  for (const side of [-1, 1]) {
    pen.save();
    pen.translate(side * (face.eyeGap ?? 0.395), -0.02);
    pen.scale(side, 1);
    paintEye(pen, side, skin, face);
    paintBrow(pen, side, hair, face);
    pen.restore();
  }
  paintMarks(pen, skin, face);
  paintMouth(pen, soft, skin, face);
  return canvas;
}

function paintSkin(pen, soft, skin, hair, face) {
  const warm = face.blush ?? mix(skin, '#d8402f', 0.6);
  for (const side of [-1, 1]) {
    soft(side * 0.56, -0.36, 0.34, 0.26, warm, 0.5);
    soft(side * 0.37, 0.03, 0.36, 0.3, mix(skin, '#4a1c28', 0.5), 0.4);
    soft(side * 0.95, -0.2, 0.3, 0.9, mix(skin, '#4a1c28', 0.45), 0.3);
  }
  soft(0, -0.3, 0.2, 0.17, warm, 0.5);
  soft(0, -0.05, 0.09, 0.3, mix(skin, '#ffffff', 0.5), 0.3);
  soft(0, -0.78, 0.3, 0.1, mix(skin, '#3a1420', 0.5), 0.3);
  soft(0, 0.6, 0.6, 0.35, mix(skin, '#ffffff', 0.5), 0.25);
  if (face.stubble)
    for (const side of [-1, 0, 1]) soft(side * 0.42, -0.82, 0.55, 0.42, mix(skin, hair.colour, 0.6), 0.45);
  if (face.freckles) {
    const next = random(5);
    pen.fillStyle = mix(skin, '#5a1f1a', 0.45);
    pen.globalAlpha = 0.55;
    for (let i = 0; i < 26; i++) {
      pen.beginPath();
      pen.arc((i % 2 ? 1 : -1) * (0.2 + next() * 0.5), -0.3 + (next() - 0.5) * 0.24, 0.014 + next() * 0.012, 0, 7);
      pen.fill();
    }
    pen.globalAlpha = 1;
  }
}

/* Drawn with +x towards the outer corner. */
function paintEye(pen, side, skin, face) {
  const { eyeWidth: w = 0.25, eyeHeight: h = 0.2, tilt = 0.04, lid = 0.15, iris = 0.165, look = 0, eye } = face;
  const [top, bottom] = [h * 1.3, h * 1.05];
  const shadow = mix(skin, '#4a1c28', 0.55);
  pen.beginPath();
  pen.moveTo(-w, -tilt);
  pen.bezierCurveTo(-w * 0.7, top, w * 0.55, top * 1.05, w, tilt);
  pen.bezierCurveTo(w * 0.6, -bottom, -w * 0.55, -bottom, -w, -tilt);
  pen.save();
  pen.clip();
  pen.fillStyle = '#fffaf0';
  pen.fillRect(-1, -1, 2, 2);
  const middle = look * side + 0.005;
  const colours = pen.createRadialGradient(middle, -0.05, 0.02, middle, 0, iris);
  colours.addColorStop(0, mix(eye, '#ffffff', 0.35));
  colours.addColorStop(0.62, eye);
  colours.addColorStop(0.85, mix(eye, '#10101c', 0.45));
  colours.addColorStop(1, mix(eye, '#10101c', 0.8));
  const disc = (x, y, r, colour) => {
    pen.fillStyle = colour;
    pen.beginPath();
    pen.arc(x, y, r, 0, 7);
    pen.fill();
  };
  disc(middle, 0, iris, colours);
  disc(middle, 0, iris * 0.5, '#14101c');
  const shade = pen.createLinearGradient(0, h, 0, -h * 0.2);
  shade.addColorStop(0, '#2a1830bb');
  shade.addColorStop(1, '#2a183000');
  pen.fillStyle = shade;
  pen.fillRect(-1, -1, 2, 2);
  if (lid > 0) {
    pen.fillStyle = mix(skin, '#4a1c28', 0.28);
    pen.beginPath();
    pen.moveTo(-1, 1);
    pen.lineTo(1, 1);
    pen.lineTo(1, h * (1 - lid * 2));
    pen.quadraticCurveTo(0, h * (1.12 - lid * 2), -1, h * (1 - lid * 2));
    pen.fill();
  }
  disc(middle - side * 0.055, 0.06 - lid * 0.08, 0.042, '#ffffff');
  pen.globalAlpha = 0.6;
  disc(middle + side * 0.06, -0.07, 0.022, '#ffffff');
  pen.restore();

  const open = 1 - lid * 0.85;
  pen.strokeStyle = face.lashColour ?? '#2a1820';
  pen.lineCap = 'round';
  pen.lineWidth = face.lashes ? 0.062 : 0.05;
  pen.beginPath();
  pen.moveTo(-w, -tilt);
  pen.bezierCurveTo(-w * 0.7, top * open, w * 0.55, top * 1.05 * open, w, tilt);
  pen.stroke();
  const line = (width, ...points) => {
    pen.lineWidth = width;
    pen.beginPath();
    pen.moveTo(...points[0]);
    if (points.length === 3) pen.quadraticCurveTo(...points[1], ...points[2]);
    else pen.lineTo(...points[1]);
    pen.stroke();
  };
  if (face.lashes) line(0.05, [w * 0.8, h * 0.42 * open], [w * 1.35, h * 0.75]);
  pen.strokeStyle = shadow;
  line(0.018, [-w * 0.75, -bottom * 0.55], [0, -bottom * 1.02], [w * 0.8, -bottom * 0.4]);
  if (face.old) {
    line(0.02, [-w * 0.9, -bottom], [0, -bottom * 1.65], [w * 0.9, -bottom * 0.8]);
    line(0.02, [w * 1.2, 0], [w * 1.55, 0.05]);
    line(0.02, [w * 1.2, -0.05], [w * 1.5, -0.08]);
  }
}

function paintBrow(pen, side, hair, face) {
  const { eyeWidth: w = 0.25, browWidth = 0.055, browAngle = 0, browHeight = 0, raised = 0 } = face;
  const y = 0.3 + browHeight + (side > 0 ? raised : 0);
  pen.fillStyle = face.browColour ?? mix(hair.colour, '#201018', 0.3);
  pen.beginPath();
  pen.moveTo(-w, y - browAngle - browWidth);
  pen.quadraticCurveTo(w * 0.25, y + 0.1, w * 1.3, y + browAngle * 0.7 - 0.03);
  pen.quadraticCurveTo(w * 0.35, y + 0.1 + browWidth * 2.1, -w, y - browAngle + browWidth);
  pen.closePath();
  pen.fill();
}

/* `scar`: -1 or 1, the side; `warPaint` and `mark`: colours. */
function paintMarks(pen, skin, { scar, warPaint, mark }) {
  const shape = (colour, points) => {
    pen.fillStyle = colour;
    pen.beginPath();
    for (const [i, point] of points.entries()) pen[i ? 'lineTo' : 'moveTo'](...point);
    pen.fill();
  };
  if (warPaint)
    for (const side of [-1, 1]) {
      shape(warPaint, [
        [side * 0.2, -0.24],
        [side * 0.8, -0.16],
        [side * 0.78, -0.3],
        [side * 0.22, -0.36],
      ]);
      shape(warPaint, [
        [side * 0.26, -0.42],
        [side * 0.7, -0.36],
        [side * 0.66, -0.46],
        [side * 0.3, -0.52],
      ]);
    }
  if (scar) {
    pen.strokeStyle = mix(skin, '#ffe0d0', 0.65);
    pen.lineWidth = 0.035;
    pen.lineCap = 'round';
    pen.beginPath();
    pen.moveTo(scar * 0.5, 0.5);
    pen.lineTo(scar * 0.42, 0.22);
    pen.moveTo(scar * 0.4, -0.26);
    pen.lineTo(scar * 0.36, -0.5);
    pen.stroke();
  }
  if (mark) {
    shape(mark, [
      [0, 0.66],
      [0.07, 0.5],
      [0, 0.3],
      [-0.07, 0.5],
    ]);
    for (const side of [-1, 1]) {
      pen.beginPath();
      pen.arc(side * 0.16, 0.5, 0.03, 0, 7);
      pen.fill();
    }
  }
}

const CURVE = { firm: -0.01, smile: -0.07, smirk: -0.04, frown: 0.05 };

/* `mouth`: firm, smile, smirk, frown or grin. */
function paintMouth(pen, soft, skin, face) {
  const { mouth = 'firm', mouthWidth: w = 0.22, mouthHeight: y = -0.62 } = face;
  pen.lineCap = 'round';
  pen.strokeStyle = mix(skin, '#3a0c18', 0.8);
  if (mouth === 'grin') {
    pen.beginPath();
    pen.moveTo(-w, y + 0.06);
    pen.quadraticCurveTo(0, y, w * 1.1, y + 0.1);
    pen.quadraticCurveTo(w * 0.6, y - 0.2, 0, y - 0.19);
    pen.quadraticCurveTo(-w * 0.7, y - 0.17, -w, y + 0.06);
    pen.fillStyle = '#5a1420';
    pen.fill();
    pen.save();
    pen.clip();
    pen.fillStyle = '#fffaf0';
    pen.fillRect(-1, y - 0.065, 2, 0.2);
    pen.fillStyle = '#d8606a';
    pen.beginPath();
    pen.ellipse(0, y - 0.2, 0.13, 0.06, 0, 0, 7);
    pen.fill();
    pen.restore();
    pen.lineWidth = 0.03;
    pen.stroke();
    return;
  }
  pen.fillStyle = face.lips ?? mix(skin, '#a02a35', 0.45);
  pen.beginPath();
  if (face.lips) {
    pen.moveTo(-w * 0.9, y);
    pen.quadraticCurveTo(-w * 0.4, y + 0.09, 0, y + 0.05);
    pen.quadraticCurveTo(w * 0.4, y + 0.09, w * 0.9, y);
    pen.quadraticCurveTo(0, y - 0.2, -w * 0.9, y);
    pen.fill();
  } else {
    pen.globalAlpha = 0.5;
    pen.ellipse(0, y - 0.07, w * 0.6, 0.05, 0, 0, 7);
    pen.fill();
    pen.globalAlpha = 1;
  }
  const curve = CURVE[mouth];
  pen.lineWidth = 0.038;
  pen.beginPath();
  pen.moveTo(-w, y - curve * 0.8);
  pen.quadraticCurveTo(0, y + curve * 1.2, w, y - curve * (mouth === 'smirk' ? 2.6 : 0.8));
  pen.stroke();
  soft(0, y - 0.2, 0.16, 0.05, mix(skin, '#3a1420', 0.6), 0.5);
}
