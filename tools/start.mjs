/*
 * Starts the development server of the app and prints how to open it and log in. Packages are
 * installed first, and Vite is imported only after that, because it is one of them. With
 * `--debug`, a second server starts before Vite's, and its address and path are handed to the app
 * through the environment.
 */
import { randomInt } from 'node:crypto';
import { listenForPhones } from './listenForPhones.mjs';
import { installPackages } from './setup.mjs';

installPackages();

// The code of the developer settings. In a build without one they can't be opened.
process.env.VITE_ACCESS_CODE ||= String(randomInt(1000, 10_000));

let debugServer;
if (process.argv.includes('--debug')) {
  const { startDebugServer } = await import('./debugServer.mjs');
  const names = ['localhost', '127.0.0.1', '[::1]'];
  // `server` is declared further down, so this may be called only once that server listens. The
  // port is read at each call, since Vite takes another if the wanted one is in use.
  const isApp = origin => names.some(name => origin === `http://${name}:${server.httpServer.address().port}`);
  debugServer = await startDebugServer(isApp);
  process.env.VITE_DEBUG_ADDRESS = debugServer.address;
  process.env.VITE_DEBUG_PATH = debugServer.path;
}

const { createServer } = await import('vite');
const server = await createServer({
  plugins: [listenForPhones],
  server: { port: Number(process.env.PORT) || 5173 },
});
await server.listen();
/**
 * Vite itself loads this TypeScript module, so the printed names and password are those that the
 * demo uses.
 */
const { LENA, MARTA, NILS, PASSWORD } = await server.ssrLoadModule('/host/demo/people.ts');

console.log(`
  The app:   ${server.resolvedUrls?.local[0]}
  Log in as  ${LENA}
  Password   ${PASSWORD}

  The colleagues in host/demo/people.ts have the same password.
  ${MARTA} leads the team, and plans its orders in the team backlog.
  ${NILS} signs in on the company's own page.

  Ten presses to the left of the sync button open the developer settings.
  Access code  ${process.env.VITE_ACCESS_CODE}
${debugServer ? `\n  The state of the app's store:  ${debugServer.page}\n` : ''}
  Ctrl+C ends the server.
`);
