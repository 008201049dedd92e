/*
 * Shares one set of named entries with the components below the provider, and keeps it in memory
 * and on the device. A change goes to memory first, which renders the users again, and then to the
 * device as a whole object. So `getConfig` has to run before the first `setConfig`, which
 * otherwise stores only its own entry.
 */
import { createContext, type ReactNode, use, useEffect, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { GlobalContext } from '~/core/globalContext';
import { selectCurrentUser } from '~/core/models/app';

type Entries = Record<string, unknown>;

interface Config extends ReturnType<typeof createConfig> {
  data?: Entries;
}

const ConfigContext = createContext({} as Config);

/** Named entries that the device keeps for the user until the logout, also over restarts. */
export const useConfig = () => use(ConfigContext);

export function ConfigProvider({ children }: { children?: ReactNode }) {
  const [data, setData] = useState<Entries | undefined>({});
  const [config] = useState(() => createConfig(setData));
  const value = useMemo(() => ({ ...config, data }), [config, data]);

  const { Email: user } = useSelector(selectCurrentUser);
  const lastUser = useRef(user);
  useEffect(() => {
    // Purges only when a user was there and is gone, so a start without a user leaves the stored
    // entries alone.
    if (lastUser.current && !user) config.purgeConfig();
    lastUser.current = user;
  }, [config, user]);
  return <ConfigContext value={value}>{children}</ConfigContext>;
}

function createConfig(show: (entries?: Entries) => void) {
  // The methods are created once and read this variable, so a second `setConfig` before the next
  // render still includes the first.
  let held: Entries | undefined = {};
  const hold = (entries?: Entries) => {
    held = entries;
    show(entries);
  };
  const keep = (entries: Entries) => {
    hold(entries);
    GlobalContext.write('config', entries);
  };

  return {
    /** Loads the entries from the device. */
    getConfig: async () => hold((await GlobalContext.read<Entries>('config')) ?? {}),
    // An entry of 0, false or "" is also answered as null.
    selectConfig: <Value,>(name: string) => (held?.[name] || null) as Value | null,
    setConfig: (name: string, value: unknown) => keep({ ...held, [name]: value }),
    deleteConfig(name: string) {
      const { [name]: entry, ...others } = held ?? {};
      if (entry) keep(others);
    },
    async purgeConfig() {
      await GlobalContext.clear('config');
      hold();
    },
  };
}
