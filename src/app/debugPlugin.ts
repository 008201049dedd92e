import { toSafeText } from '~/core/secrets';
import { createModel, type Extension, type RootState, store } from '~/core/store';
import { getDeviceInfo } from '~/device/deviceInfo';
import { getPlatform } from '~/device/launch';

interface State {
  /** The address of the debug server. Empty if there is none, or after the connection to it has ended. */
  address: string;
  path: string;
  deviceId: string;
  deviceName: string;
  deviceOS: string;
  /** Nothing is sent before the device is known. */
  state: 'INIT' | 'LOADED';
}

/** Marks the messages that contain a state of the store. */
const MESSAGE_TYPE = 'STORE_STATE';
/** After this many milliseconds without another action the state is sent. */
const PAUSE = 250;

/**
 * Sends the state of the store to the debug server of `npm start -- --debug`, where developers can watch it. Only
 * development builds contain this.
 */
export function debugPlugin(): Extension {
  const debug = createDebugModel();
  let socket: WebSocket | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function connect({ address, path, deviceId, deviceName, deviceOS }: State) {
    const device = new URLSearchParams({ deviceId, deviceName, deviceOS });
    socket = new WebSocket(`${address}${path}?${device}`);
    logger('Debug server', address);
    socket.onopen = () => logger('Debug server', 'connected');
    socket.onerror = event => logger('Debug server', event);
  }
  function send(data: RootState, deviceId: string) {
    if (socket?.readyState === WebSocket.OPEN)
      socket.send(toSafeText({ type: MESSAGE_TYPE, data, deviceId }));
  }
  return {
    models: { debug },
    onCreate: ({ dispatch }) => void dispatch({ type: 'debug/getDeviceInfo' }),

    onAction({ type }, { dispatch, getState }) {
      const state = getState() as RootState & { debug: State };
      if (state.debug.state !== 'LOADED' || type.includes('debug')) return;
      if (!socket) {
        if (state.debug.address) connect(state.debug);
      } else if (socket.readyState === WebSocket.CLOSED) {
        clearTimeout(timer);
        socket = undefined;
        dispatch({ type: 'debug/setAddress', payload: '' });
      } else if (socket.readyState === WebSocket.OPEN && !state.loading.global) {
        clearTimeout(timer);
        timer = setTimeout(send, PAUSE, state, state.debug.deviceId);
      }
    },
  };
}

function createDebugModel() {
  const platform = getPlatform();
  const initialState: State = {
    address: import.meta.env.VITE_DEBUG_ADDRESS ?? '',
    path: import.meta.env.VITE_DEBUG_PATH ?? '',
    deviceId: String(Math.random()),
    deviceName: platform,
    deviceOS: platform,
    state: 'INIT',
  };
  return createModel({
    state: initialState,

    reducers: {
      setAddress: (state, address: string) => ({ ...state, address }),
      setDeviceInfo: (state, device: Pick<State, 'deviceId' | 'deviceName'>): State => ({
        ...state,
        ...device,
        state: 'LOADED',
      }),
      /** The connection outlasts a logout. */
      'app/reset': state => state,
    },

    effects: () => ({
      async getDeviceInfo(): Promise<void> {
        const { uniqueId, name } = getDeviceInfo();
        const payload = { deviceId: uniqueId, deviceName: name.replaceAll(' ', '_') };
        store.dispatch({ type: 'debug/setDeviceInfo', payload });
      },
    }),
  });
}

/** Writes to the console while a debug server runs. */
function logger(label: string, value: unknown) {
  // biome-ignore lint/suspicious/noConsole: for developers
  if (import.meta.env.VITE_DEBUG_ADDRESS) console.log(label, value);
}
