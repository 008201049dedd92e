import type { Plugin } from 'vite';

/**
 * What the page may load and run. The sign-in's provider is known only at run time, so frames and requests may go to any
 * safe address. What a feature needs besides gets its entry here.
 */
const policy = {
  'default-src': ["'self'"],
  // The device's database is WebAssembly.
  'script-src': ["'self'", "'wasm-unsafe-eval'"],
  // The app's styles are made while it runs.
  'style-src': ["'self'", "'unsafe-inline'"],
  'img-src': ["'self'", 'data:', 'blob:', 'https:'],
  'font-src': ["'self'"],
  'connect-src': ["'self'", 'https:'],
  'frame-src': ["'self'", 'https:'],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  'form-action': ["'none'"],
};

/** Puts the content-security policy into the page. The development server adds scripts and a socket of its own. */
export const securityPolicy = (): Plugin => ({
  name: 'security-policy',
  transformIndexHtml: {
    order: 'pre',
    handler(_, { server }) {
      const added: Record<string, string[]> = server
        ? { 'script-src': ["'unsafe-inline'"], 'connect-src': ['ws:'] }
        : {};
      const content = Object.entries(policy)
        .map(([name, sources]) => [name, ...sources, ...(added[name] ?? [])].join(' '))
        .join('; ');
      const attrs = { 'http-equiv': 'Content-Security-Policy', content };
      return [{ tag: 'meta', attrs, injectTo: 'head-prepend' }];
    },
  },
});
