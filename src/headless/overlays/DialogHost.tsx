import type { ReactNode } from 'react';
import { createHosts, useHost } from './hosts';
import { ScreenOverlays } from './Portal';

/**
 * The hosts of a kind of dialog. A new one shows at once, above the earlier ones. `toText` answers the text of a mere message.
 * If an equal one is open, it shows only once. Of a question or a list each shows, since somebody waits for its answer.
 */
export const createDialogHosts = <Content extends object>(toText: (content: Content) => string | undefined) =>
  createHosts<Content>((open, next) => {
    const text = toText(next.content);
    return [...open.filter(({ content }) => text === undefined || toText(content) !== text), next];
  });

interface DialogHostProps<Content extends object> {
  hosts: ReturnType<typeof createDialogHosts<Content>>;
  /** Draws a dialog. `hide` closes it, but none that its own buttons have opened. */
  children: (content: Content, hide: () => void) => ReactNode;
}

/** Shows the newest dialog. Those that it covers come back afterwards, with all that was typed into them. */
export function DialogHost<Content extends object>({ hosts, children }: DialogHostProps<Content>) {
  const [open, change] = useHost(hosts);
  return open.map(({ key, content }, place) => (
    <ScreenOverlays key={key} isShown={place === open.length - 1}>
      {children(content, () => change(open => open.filter(other => other.key !== key)))}
    </ScreenOverlays>
  ));
}
