import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';

/**
 * The sources that the page may load. Frames and requests may use any HTTPS address, since the identity provider is
 * only known at run time. If a feature needs more, add it here.
 */
const policy = {
  'default-src': ["'self'"],
  // The device's database is WebAssembly.
  'script-src': ["'self'", "'wasm-unsafe-eval'"],
  // The app creates its styles at run time.
  'style-src': ["'self'", "'unsafe-inline'"],
  'img-src': ["'self'", 'data:', 'blob:', 'https:'],
  'font-src': ["'self'"],
  'connect-src': ["'self'", 'https:'],
  'frame-src': ["'self'", 'https:'],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  'form-action': ["'none'"],
};

/** The sources that allow exactly the scripts which stand in the page itself. */
const hashScripts = (html: string) =>
  Array.from(
    html.matchAll(/<script>(.*?)<\/script>/gs),
    ([, script = '']) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  );

/** Adds the content-security policy to the page. The development server needs scripts and a socket of its own. */
export const securityPolicy = (): Plugin => ({
  name: 'security-policy',
  transformIndexHtml: {
    order: 'pre',
    handler(html, { server }) {
      const added: Record<string, string[]> = server
        ? { 'script-src': ["'unsafe-inline'"], 'connect-src': ['ws:'] }
        : { 'script-src': hashScripts(html) };
      const content = Object.entries(policy)
        .map(([name, sources]) => [name, ...sources, ...(added[name] ?? [])].join(' '))
        .join('; ');
      const attrs = { 'http-equiv': 'Content-Security-Policy', content };
      return [{ tag: 'meta', attrs, injectTo: 'head-prepend' }];
    },
  },
});
