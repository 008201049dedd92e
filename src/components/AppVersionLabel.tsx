import { useEffect, useState } from 'react';
import { getDeviceInfo } from '~/device/deviceInfo';
import { getBundleName } from '~/device/launch';
import { BundleManager } from '~/platform';
import { Text, type TextProps } from './Text';

/** The versions of the host app and of its bundle. An update that waits for a restart counts already. */
export function AppVersionLabel({ style, ...rest }: TextProps) {
  const { version, buildNumber } = getDeviceInfo();
  const [bundle, setBundle] = useState<string>();
  useEffect(() => {
    getRunningVersion().then(setBundle, () => setBundle(''));
  }, []);
  // Both versions appear together.
  if (bundle === undefined) return null;
  return (
    <Text color="grey100" {...rest} style={[{ fontSize: 8 }, style]}>
      {version}
      {!!buildNumber && `(${buildNumber})`}
      {!!bundle && ` - ${bundle}`}
    </Text>
  );
}

async function getRunningVersion(): Promise<string> {
  const bundle = getBundleName();
  if (!bundle) return '';
  return (
    (await BundleManager.getBundleUpdateVersion(bundle)) || (await BundleManager.getBundleVersion()) || ''
  );
}
