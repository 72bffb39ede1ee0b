import type { Plugin } from 'vite';

/** Names of the house have a dash; a single word may stand for anything. */
const CLASS = /\.([a-z]+-[\w-]+)/g;

const classesIn = (styles: string): string[] =>
  [...styles.replace(/\{[^{}]*\}/g, ' ').matchAll(CLASS)].map(([, name]) => name!);

/** Fails the build when a page writes a class from its start on that only the styles of its later screens know. */
export const earlyStyles = (page: string, later: string): Plugin => ({
  name: 'early-styles',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      const scripts = new Set(
        Object.values(bundle).flatMap((part) => (part.type === 'chunk' && part.name === page ? [part.fileName] : [])),
      );
      let code = '';
      for (const file of scripts) {
        const part = bundle[file];
        if (part?.type !== 'chunk') continue;
        code += part.code;
        for (const next of part.imports) scripts.add(next);
      }
      const stylesOf = (belongs: (file: string) => boolean): Set<string> =>
        new Set(
          Object.entries(bundle).flatMap(([file, part]) =>
            part.type === 'asset' && file.endsWith('.css') && belongs(file) ? classesIn(String(part.source)) : [],
          ),
        );
      const known = stylesOf((file) => file === `${page}.css`);
      for (const name of stylesOf((file) => file.includes(`/${later}-`)))
        if (!known.has(name) && new RegExp(`["'\`\\s]${name}(?=["'\`\\s])`).test(code))
          this.error(`The phone writes “${name}” from its start on, but its style comes with the ${later}.`);
    },
  },
});
