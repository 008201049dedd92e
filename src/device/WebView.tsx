import { noteForeignEntry } from './backButton';

interface WebViewProps {
  address: string;
  /** The name of the page for screen readers. */
  label: string;
  /** Called after each navigation. Browsers only reveal addresses of the app's own origin. */
  onNavigate: (address: string) => void;
  /** Called after each navigation, also if the page refuses to be shown, and in most browsers if the connection was lost. */
  onLoad?: () => void;
}

/**
 * Shows a web page inside the app. The page can't replace the app, but a page of the app's own origin could call the
 * host. So never serve foreign pages from that origin.
 */
export function WebView({ address, label, onNavigate, onLoad }: WebViewProps) {
  if (!/^https?:$/.test(new URL(address).protocol)) return null;
  return (
    <iframe
      src={address}
      title={label}
      sandbox="allow-scripts allow-forms allow-same-origin allow-popups"
      onLoad={({ currentTarget }) => {
        noteForeignEntry();
        onLoad?.();
        const current = readAddress(currentTarget);
        if (current) onNavigate(current);
      }}
      style={{ flex: 1, border: 0, background: 'white' }}
    />
  );
}

function readAddress(frame: HTMLIFrameElement) {
  try {
    return frame.contentWindow?.location.href;
  } catch {
    return undefined;
  }
}
