interface WebViewProps {
  address: string;
  /** What the page is, for a screen reader. */
  label: string;
  /** Hears where the page has come to. A browser tells that only of addresses on the app's own origin. */
  onNavigate: (address: string) => void;
}

/**
 * Shows a web page inside the app. The page can't replace the app around it. One that lies on the app's own origin could
 * reach the host all the same: nothing from outside may be served there.
 */
export function WebView({ address, label, onNavigate }: WebViewProps) {
  if (!/^https?:$/.test(new URL(address).protocol)) return null;
  return (
    <iframe
      src={address}
      title={label}
      sandbox="allow-scripts allow-forms allow-same-origin allow-popups"
      onLoad={({ currentTarget }) => {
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
