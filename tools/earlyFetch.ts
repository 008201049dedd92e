import type { Plugin } from 'vite';

/**
 * Has a built page fetch what it imports later, while it still waits for the device's host: the app, with the bundles
 * between which that chooses. What those import later in their turn is fetched when it is needed.
 */
export const earlyFetch = (): Plugin => ({
  name: 'early-fetch',
  transformIndexHtml: {
    order: 'post',
    handler(_, { chunk, bundle = {} }) {
      const files = new Set<string>();
      function addWithImports(file: string) {
        const output = bundle[file];
        if (output?.type !== 'chunk' || files.has(file)) return;
        files.add(file);
        output.imports.forEach(addWithImports);
      }
      const importedBy = (file: string) => {
        const output = bundle[file];
        return output?.type === 'chunk' ? output.dynamicImports : [];
      };
      const app = chunk?.dynamicImports ?? [];
      for (const file of [...app, ...app.flatMap(importedBy)]) addWithImports(file);
      return Array.from(files, file => ({
        tag: 'link',
        attrs: { rel: 'modulepreload', crossorigin: true, href: `/${file}` },
        injectTo: 'head',
      }));
    },
  },
});
