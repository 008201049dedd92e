import DOMPurify from 'dompurify';
import { useMemo } from 'react';

let purifier: typeof DOMPurify | undefined;

function createPurifier() {
  const created = DOMPurify();
  created.addHook('afterSanitizeAttributes', element => {
    if (element.tagName !== 'A') return;
    element.setAttribute('target', '_blank');
    element.setAttribute('rel', 'noopener');
  });
  return created;
}

/** Without all that runs, asks for input or restyles the page. Links open outside the app. */
function clean(html: string) {
  purifier ??= createPurifier();
  return purifier.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
  });
}

/** Rich text from outside. */
export function Markup({ html }: { html: string }) {
  const __html = useMemo(() => clean(html), [html]);
  // biome-ignore lint/security/noDangerouslySetInnerHtml: it has just been cleaned
  return <div className="markup" dangerouslySetInnerHTML={{ __html }} />;
}
