import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { cloudServer } from './host/cloud/server.ts';

/** Web twins of modules come first, so that a native twin can stand beside them. */
const extensions = ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'];

export default defineConfig({
  plugins: [react(), cloudServer()],
  resolve: {
    tsconfigPaths: true,
    alias: [{ find: /^react-native$/, replacement: 'react-native-web' }],
    extensions,
  },
  optimizeDeps: {
    exclude: ['@sqlite.org/sqlite-wasm'],
    rolldownOptions: { resolve: { extensions } },
  },
  define: {
    __DEV__: JSON.stringify(process.env.NODE_ENV !== 'production'),
    'process.env.EXPO_OS': '"web"',
    // Animations end with a call by this name.
    global: 'globalThis',
  },
  worker: { format: 'es' },
  build: { outDir: 'dist', target: 'es2022', chunkSizeWarningLimit: 4000 },
});
