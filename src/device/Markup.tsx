import DOMPurify from 'dompurify';
import { useMemo } from 'react';

const purifier = DOMPurify();
purifier.addHook('afterSanitizeAttributes', element => {
  if (element.tagName !== 'A') return;
  element.setAttribute('target', '_blank');
  element.setAttribute('rel', 'noopener');
});

/** Rich text from outside, cleaned of all that runs, asks for input or restyles the page. Links open outside the app. */
export function Markup({ html }: { html: string }) {
  const clean = useMemo(
    () =>
      purifier.sanitize(html, {
        USE_PROFILES: { html: true },
        FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea'],
      }),
    [html],
  );
  // biome-ignore lint/security/noDangerouslySetInnerHtml: it has just been cleaned
  return <div className="markup" dangerouslySetInnerHTML={{ __html: clean }} />;
}
