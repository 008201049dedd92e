/**
 * The gallery runs without a host. Components only ask for the kind of device, and for ids. `?platform=windows` shows
 * them as on Windows. A window wider than 700 points counts as a tablet.
 */
const platform = new URLSearchParams(location.search).get('platform');

globalThis.hostBridge = {
  launch: {
    platform: platform === 'windows' || platform === 'ios' ? platform : 'android',
    bundlename: null,
    device: {
      uniqueId: 'gallery',
      name: 'Gallery',
      type: innerWidth > 700 ? 'Tablet' : 'Handset',
      hasNotch: false,
      version: '1.0.0',
      buildNumber: '1',
    },
  },
  call: ({ method }, onSuccess) => method === 'generateUUID' && onSuccess(crypto.randomUUID()),
  listen: () => () => undefined,
};
