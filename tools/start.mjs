import { installPackages } from './setup.mjs';

installPackages();

const { createServer } = await import('vite');
const server = await createServer({ server: { port: Number(process.env.PORT) || 5173 } });
await server.listen();
const { LENA, NILS, PASSWORD } = await server.ssrLoadModule('/host/demo/people.ts');

console.log(`
  The app:   ${server.resolvedUrls?.local[0]}
  Log in as  ${LENA}
  Password   ${PASSWORD}

  The colleagues in host/demo/people.ts have the same password.
  ${NILS} signs in on the company's own page.

  Ctrl+C ends the server.
`);
