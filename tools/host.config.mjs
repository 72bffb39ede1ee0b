/** How the host becomes plain JavaScript; the pages have their configuration in `vite.config.ts`. */

/** Threads read the file that they are told; here each is known beforehand. */
const threads = {
  name: 'threads',
  load: (id) =>
    id.endsWith('host/thread.mjs')
      ? `import { workerData } from 'node:worker_threads';
         await import.meta.glob('./*/*thread.ts')[workerData.file]();`
      : null,
};

export default {
  publicDir: false,
  plugins: [threads],
  build: {
    ssr: true,
    target: 'node20',
    rolldownOptions: {
      input: { 'host/main': 'host/main.ts', thread: 'host/thread.mjs' },
      // Files find the project and their threads from where they stand.
      output: {
        entryFileNames: ({ name }) => (name === 'thread' ? 'thread.mjs' : '[name].js'),
        chunkFileNames: 'host/[name]-[hash].js',
      },
    },
  },
};
