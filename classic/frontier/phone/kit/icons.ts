/** Illustrated badges by icon key, on a 36 × 36 square. They stand in until the emblem picture has come. */
const shapes: Record<string, string> = {
  base: '<path fill="#cfd9ea" d="M7 16h22v16H7z"/><path fill="#a9b9d4" d="M21 16h8v16h-8z"/><path fill="#eef3fa" d="M12 11h12v21H12z"/><path fill="#e0492c" d="M18 2l8 10H10zM7 9l5 8H2zM29 9l5 8H24z"/><path fill="#13295a" d="M15 32v-6a3 3 0 0 1 6 0v6zM16 15h4v5h-4z"/>',
  world:
    '<circle cx="18" cy="18" r="15" fill="#4aa3e8"/><path fill="#63b453" d="M8 9c4-5 11-6 13-4 1 3-3 4-4 6s3 3 2 5-5 1-6 4-2 2-4-1-5-5-1-10zM22 17c3-2 8-1 9 2 0 5-4 10-8 11-2-2 1-4 0-6s-3-5-1-7z"/><path fill="#fff" opacity=".35" d="M9 8a15 15 0 0 1 9-5c-5 2-9 6-11 12-1-2 0-5 2-7z"/>',
  heroes:
    '<path fill="#d63b2f" d="M6 33c0-8 5-11 12-11s12 3 12 11z"/><path fill="#2f62bd" d="M11 33c0-7 3-10 7-10s7 3 7 10z"/><circle cx="18" cy="14" r="9" fill="#f2b27c"/><path fill="#8a4a25" d="M9 13c-1-8 4-11 9-11s10 3 9 11c-2-5-6-6-9-6s-7 1-9 6z"/><path fill="#13295a" d="M9 13h18c0 4-3 5-5 5s-3-2-4-2-2 2-4 2-5-1-5-5z"/><path fill="#fff" d="M12 14h3v2h-3zM21 14h3v2h-3z"/>',
  alliance:
    '<path fill="#f5b840" d="M3 15l8-4 8 8-6 8z"/><path fill="#e09a22" d="M33 15l-8-4-9 7 2 4 5-2 6 7z"/><path fill="#ffd07a" d="M13 18l7-6 5 1 6 10c-3 5-8 8-12 8-3 0-8-5-9-7z"/><path fill="#1d4189" d="M1 13l6-5 6 6-7 8zM35 13l-6-5-5 5 7 9z"/>',
  season:
    '<path fill="#e09a0a" d="M4 6h6v4H7c0 4 2 6 5 7v3C7 19 4 14 4 6zM32 6h-6v4h3c0 4-2 6-5 7v3c5-1 8-6 8-14z"/><path fill="#ffc533" d="M9 4h18v9c0 7-5 10-9 10S9 20 9 13z"/><path fill="#ffe08a" d="M12 6h4v12c-3-2-4-4-4-7z"/><path fill="#b87900" d="M16 22h4v5h-4zM11 27h14v5H11z"/>',
  food: '<path fill="none" stroke="#4f8a3b" stroke-width="2.6" stroke-linecap="round" d="M18 34V12M12 34c0-6-1-9-4-12M24 34c0-6 1-9 4-12"/><path fill="#f2b21d" d="M18 1c3 3 3 6 0 9-3-3-3-6 0-9zM12 8c4 1 6 3 6 7-4-1-6-3-6-7zM24 8c-4 1-6 3-6 7 4-1 6-3 6-7zM12 15c4 1 6 3 6 7-4-1-6-3-6-7zM24 15c-4 1-6 3-6 7 4-1 6-3 6-7z"/><path fill="#e0960c" d="M5 15c4 1 5 4 4 8-4-2-5-5-4-8zM31 15c-4 1-5 4-4 8 4-2 5-5 4-8z"/>',
  metal:
    '<path fill="#c9d4e3" d="M12 8h12l3 9H9z"/><path fill="#8fa0b8" d="M9 17h18l-2 3H11z"/><path fill="#b3c0d3" d="M4 20h12l3 9H1z"/><path fill="#dbe4ef" d="M20 20h12l3 9H17z"/><path fill="#7e90aa" d="M1 29h34l-2 3H3z"/>',
  cores:
    '<path fill="#2f7ee0" d="M10 4h16l9 10-17 19L1 14z"/><path fill="#7cc0ff" d="M10 4l2 10H1zM26 4l-2 10h11z"/><path fill="#b9e0ff" d="M10 4h16l-2 10H12z"/><path fill="#1c5fc0" d="M24 14h11L18 33z"/>',
  troops:
    '<path fill="#5f8f45" d="M4 21C4 10 10 5 18 5s14 5 14 16z"/><path fill="#7cac5c" d="M8 17c1-6 4-9 9-9-2 2-4 5-4 10z"/><path fill="#3f6b2c" d="M2 20h32v4H2z"/><path fill="none" stroke="#8a5a2b" stroke-width="2.5" d="M9 24c1 6 5 8 9 8s8-2 9-8"/>',
  gift: '<path fill="#d63b2f" d="M5 15h26v18H5z"/><path fill="#b62c22" d="M20 15h11v18H20z"/><path fill="#ef5a48" d="M3 10h30v6H3z"/><path fill="#ffc533" d="M15 10h6v23h-6zM18 10C12 10 8 8 9 4s7-2 9 6c2-8 8-10 9-6s-3 6-9 6z"/>',
  science:
    '<path fill="#cfdcf0" d="M13 3h10v3h-2v8l9 15c1 3-1 4-3 4H9c-2 0-4-1-3-4l9-15V6h-2z"/><path fill="#35b6c9" d="M12 20h12l5 9c1 2 0 3-2 3H9c-2 0-3-1-2-3z"/><circle cx="15" cy="26" r="2" fill="#d6fbff"/><circle cx="21" cy="23" r="1.5" fill="#d6fbff"/>',
  buildings:
    '<path fill="#a5663a" d="M19 14l4 4L10 33c-3 2-7-2-5-5z"/><path fill="#c98550" d="M19 14l2 2L7 30c-1 0-3-1-2-2z"/><path fill="#8c9bb2" d="M13 8c5-5 10-6 15-3l-3 3 8 8-5 5-8-8-3 2z"/><path fill="#bccadd" d="M13 8c5-5 10-6 15-3l-4 3-6 1-1 5z"/>',
  heal: '<circle cx="18" cy="18" r="15" fill="#fff"/><circle cx="18" cy="18" r="15" fill="none" stroke="#17704a" stroke-width="3"/><path fill="#d63b2f" d="M14 8h8v6h6v8h-6v6h-8v-6H8v-8h6z"/>',
  ticket:
    '<path fill="#ffc533" d="M2 10h32v5a3 3 0 0 0 0 6v5H2v-5a3 3 0 0 0 0-6z"/><path fill="#e59d0c" d="M23 10h2v3h-2zM23 15h2v3h-2zM23 20h2v3h-2zM23 25h2v1h-2z"/><path fill="#8a5a00" d="M12.5 12l1.8 3.8 4.2.6-3 3 .7 4.1-3.7-2-3.7 2 .7-4.1-3-3 4.2-.6z"/>',
  bolt: '<path fill="#ffb81c" d="M21 1L6 20h9l-3 15 17-21H19z"/><path fill="#ffe08a" d="M21 1L6 20h5L20 6z"/>',
  flag: '<path fill="#6b4a2b" d="M7 3h3v31H7z"/><path fill="#d63b2f" d="M10 4c8-3 12 4 22 0-3 6-3 8 0 14-10 4-14-3-22 0z"/><path fill="#ef5a48" d="M10 4c5-2 8 0 11 1v6c-4-1-7-2-11-1z"/>',
  gear: '<path fill="#dbe4ef" d="M31 2l3 3-1 6-15 15-5-5L27 4z"/><path fill="#9db0cb" d="M34 5l-1 6-15 15-2-2z"/><path fill="#e59d0c" d="M8 17l11 11-3 3L5 20z"/><path fill="#8a4a25" d="M10 24l3 3-6 6c-2 2-6-1-4-4z"/>',
  armor:
    '<path fill="#1d4189" d="M18 2l14 5c1 13-4 22-14 27C8 29 3 20 4 7z"/><path fill="#4aa3e8" d="M18 6l10 3c0 10-3 16-10 21z"/><path fill="#2f7ee0" d="M18 6L8 9c0 10 3 16 10 21z"/>',
  scanner:
    '<path fill="#8fa0b8" d="M15 23h6l3 10H12z"/><path fill="#dbe4ef" d="M4 6c-1 13 8 20 20 19z"/><path fill="#aebdd3" d="M4 6l20 19c-4 0-8 0-11-2z"/><path fill="#1d4189" d="M14 14l9-8 1 2-8 8z"/><circle cx="25" cy="6" r="3.5" fill="#d63b2f"/>',
  journal:
    '<path fill="#8a4a25" d="M6 3h22c2 0 3 1 3 3v27H9c-2 0-3-1-3-3z"/><path fill="#c4793f" d="M6 3h21v26H6z"/><path fill="#fff6e0" d="M9 29h20v3H9z"/><path fill="#ffe08a" d="M11 9h11v3H11zM11 15h11v2H11z"/><path fill="#d63b2f" d="M22 3h4v13l-2-2-2 2z"/>',
  tasks:
    '<path fill="#8a4a25" d="M5 5h26v29H5z"/><path fill="#fff6e0" d="M8 9h20v22H8z"/><path fill="#8c9bb2" d="M12 3h12v7H12z"/><path fill="#dbe4ef" d="M15 1h6v6h-6z"/><path fill="none" stroke="#24915f" stroke-width="2.8" stroke-linecap="round" stroke-linejoin="round" d="M11 16l2 2 4-4M11 25l2 2 4-4"/><path fill="#b7c6dd" d="M19 15h7v3h-7zM19 24h7v3h-7z"/>',
  steps:
    '<path fill="#8a5a2b" d="M16 6h4v29h-4z"/><path fill="#ffc533" d="M6 4h20l6 5-6 5H6z"/><path fill="#e59d0c" d="M6 11h22l-2 3H6z"/><path fill="#4aa3e8" d="M30 17H12l-7 5 7 5h18z"/><path fill="#2f7ee0" d="M9 25h21v2H12z"/><path fill="#63b453" d="M8 35c2-4 6-4 10-3 4-2 8-1 10 3z"/>',
  calendar:
    '<path fill="#dbe4ef" d="M4 7h28v26H4z"/><path fill="#fff" d="M4 7h28v23H4z"/><path fill="#1d4189" d="M4 5h28v9H4z"/><path fill="#8fa0b8" d="M10 2h3v7h-3zM23 2h3v7h-3z"/><path fill="#b7c6dd" d="M8 17h5v4H8zM16 17h5v4h-5zM24 17h5v4h-5zM8 24h5v4H8zM24 24h5v4h-5z"/><path fill="#ffb81c" d="M15 23h7v6h-7z"/>',
  tarrowen:
    '<circle cx="18" cy="18" r="15" fill="#6a2bb5"/><path fill="none" stroke="#d9b3ff" stroke-width="3.4" stroke-linecap="round" d="M18 18c2-2 5 0 4 3s-7 4-10 0-1-11 6-11 11 6 10 12"/>',
  rank: '<path fill="#2f62bd" d="M9 2h7l4 14h-6z"/><path fill="#d63b2f" d="M27 2h-7l-4 14h6z"/><circle cx="18" cy="23" r="11" fill="#e59d0c"/><circle cx="18" cy="23" r="8.5" fill="#ffc533"/><path fill="#8a5a00" d="M18 17l1.8 3.8 4.2.6-3 3 .7 4.1-3.7-2-3.7 2 .7-4.1-3-3 4.2-.6z"/>',
  mail: '<path fill="#e7eef9" d="M2 8h32v21H2z"/><path fill="#b7c6dd" d="M2 29l12-12h8l12 12z"/><path fill="#fff" d="M2 8h32L18 21z"/><path fill="none" stroke="#8fa0bd" stroke-width="1.5" d="M2 8l16 13L34 8"/><circle cx="18" cy="20" r="4" fill="#d63b2f"/>',
  chest:
    '<path fill="#a33b57" d="M3 14h30v18H3z"/><path fill="#d3557a" d="M5 5h26l2 10H3z"/><path fill="#ffc533" d="M14 12h8v9h-8zM3 14h11v2H3zM22 14h11v2H22z"/><path fill="#8a5a00" d="M17 15h2v4h-2z"/>',
};

const badges: Record<string, string> = Object.fromEntries(
  Object.entries(shapes).map(([key, shape]) => [
    key,
    `<svg class="vr-badge" viewBox="0 0 36 36" aria-hidden="true">${shape}</svg>`,
  ]),
);

/** Cells of the emblem picture, 4 × 4, row by row. */
const atlasKeys = [
  'base',
  'world',
  'heroes',
  'alliance',
  'season',
  'gift',
  'science',
  'troops',
  'buildings',
  'journal',
  'tarrowen',
  'rank',
  'food',
  'metal',
  'cores',
  'mail',
];

/** Line drawings on a 24 × 24 grid. */
const icons: Record<string, string> = {
  base: 'M3 21h18M5 21V9l7-5 7 5v12M9 21v-6h6v6M12 4V2M9 11h.01M15 11h.01',
  world:
    'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M3.5 9.5h17M3.5 14.5h17M12 3c-5 5.500-5 12.500 0 18M12 3c5 5.500 5 12.500 0 18',
  heroes:
    'M12 3l7 3v5c0 4.500-3 8-7 10-4-2-7-5.500-7-10V6zM12 8l1.200 2.500 2.800.4-2 2 .5 2.700L12 14.300 9.500 15.600l.5-2.700-2-2 2.800-.4z',
  alliance:
    'M8 11a3 3 0 1 0 0-6 3 3 0 0 0 0 6M16 11a3 3 0 1 0 0-6 3 3 0 0 0 0 6M2.500 19c0-3 2.500-5 5.500-5 1.500 0 3 .5 4 1.500 1-1 2.500-1.500 4-1.500 3 0 5.500 2 5.500 5',
  season: 'M8 21h8M12 17v4M7 4h10v5a5 5 0 0 1-10 0zM7 6H4v1a3 3 0 0 0 3 3M17 6h3v1a3 3 0 0 1-3 3',
  food: 'M12 21V9M12 13c-4 0-6-2-6-6 4 0 6 2 6 6M12 10c0-4 2-6 6-6 0 4-2 6-6 6M12 17c-3.500 0-5.500-1.500-6-4.500M12 17c3.500 0 5.500-1.500 6-4.500',
  metal: 'M4 18l3-7h10l3 7zM8 11l2-5h4l2 5M9 15h6',
  cores: 'M12 2l6 7-6 13L6 9zM6 9h12M12 2l-2 7 2 13 2-13z',
  troops: 'M5 12a7 7 0 0 1 14 0v2H5zM3 14h18M8 14v3a4 4 0 0 0 8 0v-3M12 5V3',
  full: 'M4 9V4h5M20 9V4h-5M4 15v5h5M20 15v5h-5',
  help: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18M9.500 9.500a2.500 2.500 0 1 1 3.500 2.300c-.7.3-1 .8-1 1.700M12 17h.01',
  close: 'M6 6l12 12M18 6L6 18',
  clearMap: 'M3 12s3.500-6 9-6 9 6 9 6-3.500 6-9 6-9-6-9-6M12 9.500a2.500 2.500 0 1 0 0 5 2.500 2.500 0 0 0 0-5',
  sound: 'M4 10v4h4l5 4V6L8 10zM16 9a4 4 0 0 1 0 6M18.500 6.500a8 8 0 0 1 0 11',
  shortcuts: 'M5 5h5v5H5zM14 5h5v5h-5zM5 14h5v5H5zM14 14h5v5h-5z',
  lock: 'M6 11h12v9H6zM8.500 11V8a3.500 3.500 0 0 1 7 0v3',
  menu: 'M4 7h16M4 12h16M4 17h16',
  add: 'M12 5v14M5 12h14',
  center: 'M12 3v4M12 17v4M3 12h4M17 12h4M12 7a5 5 0 1 0 0 10 5 5 0 0 0 0-10M12 12h.01',
  muted: 'M4 10v4h4l5 4V6L8 10zM16.500 9.500l5 5M21.500 9.500l-5 5',
};

export const line = (key: string): string =>
  `<svg class="vr-icon" viewBox="0 0 24 24" aria-hidden="true"><path d="${icons[Object.hasOwn(icons, key) ? key : 'help']}" fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/></svg>`;

/** An emblem, over the drawing that stands in for it until its picture has come. */
export function icon(key: string): string {
  const fallback = Object.hasOwn(badges, key) ? badges[key]! : line(key);
  const cell = atlasKeys.indexOf(key);
  if (cell < 0) return fallback;
  const x = ((cell % 4) * 100) / 3;
  const y = (Math.floor(cell / 4) * 100) / 3;
  return `<span class="vr-emblem" aria-hidden="true" style="--ix:${x}%;--iy:${y}%">${fallback}</span>`;
}
