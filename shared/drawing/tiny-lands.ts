/**
 * The land in a few thousand dots, in the script itself, so that its colours are there before any picture: one letter a dot,
 * one colour a letter. `tools/tiny-lands.mjs` writes the dots after a new picture.
 */
import { offscreen } from './canvas.ts';

/**
 * The height is not stored: it follows from the number of letters, which must be a multiple of
 * `w`. The palette needs an entry for every letter used, in the order of the alphabet from "a".
 */
export interface Tiny {
  /** Dots across. */
  w: number;
  /** Six digits a colour, or `digits`. */
  palette: string;
  /**
   * Any length that CSS accepts after a #, the same for all colours of the palette.
   */
  digits?: number;
  pixels: string;
}

export const CONTINENT: Tiny = {
  w: 60,
  palette:
    'f8c97d88b043e49753a0bb4eccd7e0699b3ee2e6ec4c8935ecb56a58dcd7b7c975b6c2d243bacb8eb96b87e5ccc2ddb174a85c9fd19e9172618f9fbf6c586177ccaf',
  pixels:
    'hrgggeleggeegeteellllggeeggelllleelttelttttegetellelleeacciahqgggggeeeeeeteeeeeeeggeegglttellllttegglelegglgllltlepcccaahbregeeelllettegggeeeggggggtteggeeltlegggggeeegggelllkicccaihfbnrplleellteeggeeleeeegggeegggeellleggeeegggegggepkiaaiiaihhffhhnpgettlggggllleeeeggggeeeelleeeegeeleeegeegepkiiaaaaaahhffhhfkggtteggeeeeeggggggeegetllletlegeeletegelgpiaaaaaaaaahhffhhhqpgleggeteeleggggggeegetlleltlegeeeeteggelkciiiiaaaaahhffhhhfrgggggtteellegggggggeeeggglleeeeegeleeepnccccciaaaaahhffhhhfnpgggettleetteggggggeeegggeleeeeegeeelrqdccccciaaaaahhhhhhhhfrpeeltlleeellegelggllegggeleeeleeggelqbcccccciaaaaahhhffhhhfqnreelleeggglleelegllegggegggelleeeelqkcccccciaaaaahhfffffffbnnpeeeeleggltellleleggggegggeleelrnqdicccccccaaaaafhhfbffffqnbnreellgeltteellgeggeleeeeltteernfdicccccccciaaaafffffhhfffqqddreegglttlggggggggetlllettlepqfdccccccccciiaaaahhhfhhhhfffqdddnregeltleggggggeelelteltqqbfdccccccccciaaaaaahfffhhhfbbqqddbbbnplllegggggggttegelgpnfhfdaiaccccccciaaaaaaffbfhhhfbbbqbbbbbbdreleggggggeulgeeepdfffbiaaaaiiaicccciaaaahffhfffbbdbnddbdbbdkeeeggggggttegggpnbbfbkaaaaaaaaiciicccicaffffbhfbbdbndddddddkpggggggggleeeppknqbfkaaaaaaaaiiciaiiiiiaffhfhhhffbbnddddddddkppegggeepprnbbbbqndiaaaaaiiaicciaaaaaaafhhhhhhhffqqbbbbbbbdddddkppkkdbffbbbqnkiaaaaaaaaiiiciaaaaaaafhhhhhhhhfqqffbfbfbbqndbddddbddffbbbqniiaaaaaaaaaaicciaaaaiihhhhhhhhhhqqfffffhfbqqbbddbdbbdbbbbqnkiiaaaaaaaiaaicciaaaacchhhhhhhhhhfqffbffhfbdqbdddbbfbbbbddqnkaaaaaaaaknkaicciaaaicchhhhhhhhhhhqfffbfffbbqbdddbfhffbfbddnkaaaaaaaaknkaiccciaaicchhhhfbhhhhhqffffffbbbfbbbbbfussssskknnaaaaaaaaaaaaaiiciaiccchhhffbfhhhfqqfbffffffqffffuuussuusiinniaaaaaaaaaaaaaaicccccchhhfbbfffhfqbbbbbfffqqfffsuuussuuuskdnniaaaaaaaaaaaaaicccccihhhhfbbbfffqqbbdbfffqqfffuuucccssuusikniaaaaaiiaaaaaicciiccihhhhqnbffhfqqbbdbfffndbbuuuscsussuuucaaaaaaiicciaiiiaaaaiccahhhhqqqffhhqfbdbbbbbndbssuussuuucsssiaaaaaaccccaiiciaaaaaaaahhhhfqfffffqfbfdbbbbnnbssuucuuuucsssiaaaaaaicciaicciaaaaaaaahhhfffffffffbbfddfffbqbqssscsuuscsusiaaiiaaaccaaaaaaaaaiaaaahhhhhhhfffqqbbbbbbbbbqqbssuscssscsusiaaiiaaaaiaaaaaaaaiiaaaahhhhhhhfbbqqddbbbbddbqnddsssssccsuucaaaaaaaaaaaaaaicccciaaaafhhffhhbddnnddbbbddddbndddssuuusuusiaaaaaaaaaaaaiiccccciaaaifhhhhhhbdddnddbbdbdddnqdddbsuuuuufbkaaaaaaaaiaaicccccccccaacfhhhhhhbdddnddbfbbdbdqqbdndbffffffbdkaaaaaicciaicccccccccaaifhhhhhfbdddnndbbbddddqqbdnddbbbbbbbbddiaaicccccicccccciaaaaafhhhhhfbbdddndbbbbdddqqdddddbbbbbbbbbbdiaaccccciiiicciaaaaaafhhhhhfbbdddnnbdkkdkkknddkkbndbbbbbbbbbdiaiicciiaaiiiaaaaaaafhhhhfbdkkkdqnddkkdkppkkrvvvvrdkkddbbbbdiaaaiiaaaaidniiaaaaaffbkkrvooopkdkkkddkopkkdkojvnbbnrordbbbbkaaaaaaaaicddiaaaaaafbnjjjjjjoooooopbbrokdbbbkrnbbffnokdbbbbkopaaiiaaiccciaaaaaakdkojjjjvkvjjjjkdkddbbdbbfbbfbbfbdbdkdbbvjrkicccccccciaaaaaaoooojjjjrvjjjoppapkbbbdbbbbfbbbbbbbkpkkkojpjriccccccciaaaiiajjjoojmmmmmjnnpokkpkdbdbbbbbbbbbfbdkpprnnrpvmokccccccaaiccccmopkpjmmmmmmonbnrrvokbddbbbbbbddbbkpojjvnnrrmjoddcciaiiiccccrkdbnvmmmmmmmodqvjjopakdbbbbbbddbnpoommmvvmmjjokdciaaiccccccddbfbnmmjmmmmjpommjoppkdbbbfbbbbbkpprvmmmmmmmjpdbdiaaiccccccdpkbbnvjjjmmmmjjjmjjopkdbbbbbbbdbdrpkvmmmmmmmjodbbkaaiicccccpokbdrmjojmmmmmjommmvjrkdbbbbbbdddkprjmmmmmmmjjrnbdaaaicccccopdbnvmvrjmjjjjjjjjvvmvkdddbbkkkdkoooojvvjjmjmjorkdkaiccccicjpddrmmnrjjjjorjjjjvmmvddkkbbpordojjoppnnvjjjmmjjvrkacccciacjpddrvmrnvoojopojjmmmmvddkdbbpoppojjpppkdnjjjmmjjjjriccccaaimokddnrpkdnprjjjjmmvvjrdbdbbdkppoojjoojrddnrvjjoommviccccaaajokdbdkpkdbdnovjmmmvrrdbbbbkoopojvmmjoondbddnjjoojmvkicccciapkdbbdroppkbnnnmmmmjrdbbbbkojjjjjmmmjokdbbbbborrprmmmndcccciddbbbbdnrpkdkdvmmmmjrdbbbdknmjjjmmmjjonbbbbbbprkooommndicccabbbbbbbbdkdknvmmjmjjokbnroookjjjvmmjjoppkbbbbprrjjjmmvpaiiia',
};

/** Doublings that turn dots into soft land. */
const DOUBLINGS = 3;
/**
 * Keyed by the object itself, not by its dots: a copy of a land would be painted again. Entries
 * stay as long as the page does.
 */
const drawn = new Map<Tiny, HTMLCanvasElement>();

/** A blurred picture of the land, at once. */
export function firstSight(tiny: Tiny): HTMLCanvasElement {
  // Every caller gets the same canvas, so whoever draws on it changes it for the others.
  const known = drawn.get(tiny);
  if (known) return known;
  const { w, palette, pixels, digits = 6 } = tiny;
  // One letter is one dot, so the letters divided by the width give the rows.
  const h = pixels.length / w;
  let c = offscreen(w, h);
  [...pixels].forEach((letter, i) => {
    // Where the letter's colour begins: "c" is 2, so with six digits it takes places 12 to 17. A
    // letter past the end of the palette would give a bare #, which the canvas ignores, and the
    // dot would keep the colour before it.
    const at = digits * (letter.charCodeAt(0) - 97);
    c.fillStyle = `#${palette.slice(at, at + digits)}`;
    // Dots run row by row: at a width of 60, dot 125 lands in column 5 of row 2, both counted from
    // 0.
    c.fillRect(i % w, Math.floor(i / w), 1, 1);
  });
  // Each round enlarges and blurs the result of the one before, so the softness adds up. A width
  // of 60 grows to 120, 240 and 480.
  for (let i = 1; i <= DOUBLINGS; i++) {
    const next = offscreen(w * 2 ** i, h * 2 ** i);
    next.imageSmoothingQuality = 'high';
    // Shifted copies, each as strong as those before it together, leave no trace of the dots.
    const step = 2 ** i * 0.32;
    // The unshifted copy must come first: it alone covers the whole canvas at full strength, while
    // the shifted ones leave a strip free at an edge. The shifts are 0.64, 1.28 and 2.56 pixels in
    // the three rounds.
    [
      [0, 0],
      [step, 0],
      [-step, 0],
      [0, step],
      [0, -step],
    ].forEach(([x, y], n) => {
      // Strengths of 1, 1/2, 1/3, 1/4 and 1/5 give a true average: each new copy takes its share
      // and scales the earlier ones down to the same, so all five end at one fifth.
      next.globalAlpha = 1 / (n + 1);
      next.drawImage(c.canvas, x!, y!, next.canvas.width, next.canvas.height);
    });
    // The smaller canvas is needed only until it has been copied into this one.
    c = next;
  }
  // Only the last and largest canvas is kept, so later calls skip both the dots and the doublings.
  drawn.set(tiny, c.canvas);
  return c.canvas;
}
