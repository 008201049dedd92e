/**
 * The gallery runs without a host: blocks only ask what device they are on. `?platform=windows` shows them there;
 * a window wider than 700 points is a tablet.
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
  call: () => undefined,
  listen: () => () => undefined,
};
