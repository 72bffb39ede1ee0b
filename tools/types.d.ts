// The tools run before any package is installed, so they are plain scripts.
declare module '*/browser.mjs' {
  export function findBrowser(): string | null;
}
declare module '*/build.mjs' {
  export function buildPages(): void;
  export function buildHost(): string;
  export function giveName(fresh: string, folder: string): string;
  export function holdHost(main: string): void;
  export function clearHosts(hosts?: string): void;
}
declare module '*/demand-known.mjs' {
  export function demandKnown(words: string[], names: string[]): void;
}
declare module '*/install.mjs' {
  export const ROOT: string;
  export const CACHE: string;
}
