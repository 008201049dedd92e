import type { Plugin } from 'vite';

/**
 * Has a built page fetch at once what it imports later: the app, with the bundles between which that chooses. What those
 * import later in their turn is fetched when it is needed.
 *
 * All of this stands at the end of the page. In its head, browsers paint an empty page before they come to the splash screen.
 */
export const earlyFetch = (): Plugin => ({
  name: 'early-fetch',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { chunk, bundle = {} }) {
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
      const links = Array.from(files, file => `<link rel="modulepreload" crossorigin href="/${file}">`);
      const [script = ''] = html.match(/<script type="module".*?<\/script>/) ?? [];
      return html.replace(script, '').replace('</body>', () => [...links, script, '</body>'].join('\n'));
    },
  },
});
