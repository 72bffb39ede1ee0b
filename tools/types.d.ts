// The tools run before any package is installed, so they are plain scripts.
declare module '*/tools/browser.mjs' {
  export function findBrowser(): string | null;
}
declare module '*/tools/build.mjs' {
  export function buildPages(): void;
}
declare module '*/tools/install.mjs' {
  export const ROOT: string;
}
