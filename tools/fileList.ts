import type { Plugin } from 'vite';

/** Writes `files.json` beside the built app, with the names of all its files; see `host/device/browser/installation`. */
export const fileList = (): Plugin => ({
  name: 'file-list',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      this.emitFile({
        type: 'asset',
        fileName: 'files.json',
        source: JSON.stringify(Object.keys(bundle)),
      });
    },
  },
});
