import { useEffect, useRef, useState } from 'react';
import type { Pdf } from './showPdf';

/** Loads the library. */
export const loadPdf = () => import('./showPdf');

interface PdfViewProps {
  /** The file as a data URL. */
  source: string;
  /** With 1 a page is as wide as the view. */
  scale?: number;
  /** Called with the address of a pressed link. */
  onLink: (address: string) => void;
  /** Called as soon as there is something to see. */
  onLoad?: () => void;
  onError?: (failure: unknown) => void;
}

/**
 * Shows the pages of a PDF file below each other. It shows texts, pictures and links, but runs no scripts and opens no
 * attached files. The PDF library is loaded with the first document.
 */
export function PdfView({ source, scale = 1, onLink, onLoad, onError }: PdfViewProps) {
  const container = useRef<HTMLDivElement>(null);
  const [pdf, setPdf] = useState<Pdf>();
  const handlers = useRef({ onLink, onLoad, onError });
  handlers.current = { onLink, onLoad, onError };

  useEffect(() => {
    const closing = new AbortController();
    async function open(frame: HTMLDivElement) {
      const { showPdf } = await loadPdf();
      closing.signal.throwIfAborted();
      const pdf = await showPdf(frame, source, address => handlers.current.onLink(address), closing.signal);
      if (closing.signal.aborted) return;
      setPdf(pdf);
      await pdf.isDrawn;
      if (!closing.signal.aborted) handlers.current.onLoad?.();
    }
    if (container.current)
      open(container.current).catch(failure => {
        if (!closing.signal.aborted) handlers.current.onError?.(failure);
      });
    return () => closing.abort();
  }, [source]);
  useEffect(() => pdf?.zoom(scale), [pdf, scale]);

  return <div ref={container} style={{ position: 'absolute', inset: 0, overflow: 'auto' }} />;
}
