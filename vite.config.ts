import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { cloudServer } from './host/cloud/server.ts';
import { earlyFetch } from './tools/earlyFetch.ts';
import { iconFonts } from './tools/iconFonts.ts';
import { licenses } from './tools/licenses.ts';
import { offlineFiles } from './tools/offlineFiles.ts';
import { pdfFiles } from './tools/pdfFiles.ts';
import { securityPolicy } from './tools/securityPolicy.ts';

/** Files for the web come first, so that a module can also have a native version. */
const extensions = ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'];

const { collect, write } = licenses();

export default defineConfig({
  plugins: [
    react(),
    cloudServer(),
    securityPolicy(),
    earlyFetch(),
    iconFonts(),
    pdfFiles(),
    collect,
    offlineFiles(collect),
    write,
  ],
  resolve: {
    tsconfigPaths: true,
    alias: [{ find: /^react-native$/, replacement: 'react-native-web' }],
    extensions,
  },
  optimizeDeps: {
    exclude: ['@sqlite.org/sqlite-wasm'],
    // These are only needed by the first map, document or report. Without this list the page would reload then.
    include: [
      'leaflet',
      'pdfjs-dist/legacy/build/pdf.mjs',
      'pdfjs-dist/legacy/web/pdf_viewer.mjs',
      'pdfmake/build/pdfmake',
    ],
    rolldownOptions: { resolve: { extensions } },
  },
  define: {
    __DEV__: JSON.stringify(process.env.NODE_ENV !== 'production'),
    'process.env.EXPO_OS': '"web"',
    // The animation library uses this name.
    global: 'globalThis',
  },
  worker: { format: 'es', plugins: () => [collect] },
  build: {
    outDir: 'dist',
    target: 'es2022',
    chunkSizeWarningLimit: 4000,
    rolldownOptions: { input: ['index.html', 'signed-in.html'], checks: { pluginTimings: false } },
  },
});
