import { createServer } from 'node:net';

/**
 * Lets Vite's server also listen on 127.0.0.1, where adb takes the connections of phones. By default it only listens on
 * the first address of `localhost`, which is ::1 on Windows.
 */
export const listenForPhones = {
  name: 'phones',
  configureServer({ httpServer }) {
    const second = createServer(socket => httpServer.emit('connection', socket));
    second.on('error', ({ message }) => console.error(`Phones can't reach the app by adb: ${message}`));
    httpServer.on('listening', () => {
      const { address, port } = httpServer.address();
      if (address === '::1') second.listen(port, '127.0.0.1');
    });
    httpServer.on('close', () => second.close());
  },
};
