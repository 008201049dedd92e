interface WebViewProps {
  address: string;
  /** What the page is, for a screen reader. */
  label: string;
  /** Hears where the page has come to. A browser tells that only of addresses on the app's own origin. */
  onNavigate: (address: string) => void;
}

/** Shows a web page inside the app. */
export function WebView({ address, label, onNavigate }: WebViewProps) {
  if (!/^https?:$/.test(new URL(address).protocol)) return null;
  return (
    <iframe
      src={address}
      title={label}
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
