import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { LogManager } from '~/platform';
import { clearPages } from './clearPages';
import type { Pdf } from './showPdf';

/** Loads the library. */
export const loadPdf = () => import('./showPdf');

/** Whether a file can't be shown because it asks for a password. */
export const needsPassword = (failure: unknown) =>
  failure instanceof Error && failure.name === 'PasswordException';

/** How often in a minute lost pages are drawn again. Drawing them may be what kills the graphics process. */
const MAX_LOSSES = 3;

interface Handlers {
  /** Called with the address of a pressed link. */
  onLink: (address: string) => void;
  /** Called as soon as there is something to see. */
  onLoad?: () => void;
  onError?: (failure: unknown) => void;
}

interface PdfViewProps extends Handlers {
  /** The file as a data URL. */
  source: string;
  /** With 1 a page is as wide as the view. */
  scale?: number;
}

/**
 * Shows the pages of a PDF file below each other. It shows texts, pictures and links, but runs no scripts and opens no
 * attached files. The PDF library is loaded with the first document.
 */
export function PdfView({ source, scale = 1, ...handlers }: PdfViewProps) {
  const container = useRef<HTMLDivElement>(null);
  const [pdf, setPdf] = useState<Pdf>();
  const onLink = useEffectEvent(handlers.onLink);
  const onLoad = useEffectEvent(() => handlers.onLoad?.());
  const onError = useEffectEvent((failure: unknown) => handlers.onError?.(failure));

  useEffect(() => {
    if (!container.current) return;
    return keepOpen(container.current, source, setPdf, {
      onLink: address => onLink(address),
      onLoad: () => onLoad(),
      onError: failure => onError(failure),
    });
  }, [source]);
  useEffect(() => pdf?.zoom(scale), [pdf, scale]);

  return <div ref={container} style={{ position: 'absolute', inset: 0, overflow: 'auto' }} />;
}

/**
 * Opens a file as soon as its element can be seen, and again if its pages get lost. A hidden element reads nothing, since
 * the page would answer late to what the user does meanwhile, such as signing. Answers a function that closes the file.
 */
function keepOpen(
  container: HTMLDivElement,
  source: string,
  onOpen: (pdf: Pdf) => void,
  { onLink, onLoad, onError }: Required<Handlers>,
) {
  /** Closes the file, if it is open or being read. */
  let closing: AbortController | undefined;
  let isReading = false;
  let wasDrawn = false;
  let losses = 0;
  let isOver = false;

  function close() {
    closing?.abort();
    closing = undefined;
  }
  async function open(signal: AbortSignal) {
    const { showPdf } = await loadPdf();
    signal.throwIfAborted();
    const pdf = await showPdf(container, source, onLink, signal, wasDrawn);
    signal.throwIfAborted();
    onOpen(pdf);
    await pdf.isDrawn;
    signal.throwIfAborted();
    isReading = false;
    if (!wasDrawn) onLoad();
    wasDrawn = true;

    await pdf.isLost;
    if (signal.aborted) return;
    close();
    losses++;
    setTimeout(() => {
      losses--;
      look();
    }, 60_000);
    if (losses <= MAX_LOSSES) look();
  }
  function look() {
    const isHidden = !container.clientWidth;
    if (isHidden && isReading) close();
    if (isHidden || closing || isOver) return;
    closing = new AbortController();
    const { signal } = closing;
    isReading = true;
    open(signal).catch(failure => {
      if (signal.aborted) return;
      isReading = false;
      if (wasDrawn) LogManager.error(`Lost pages can't be drawn again: ${failure}`);
      else onError(failure);
    });
  }

  const resizing = new ResizeObserver(look);
  resizing.observe(container);
  // The observer is silent while another tab or app is open.
  look();
  return () => {
    isOver = true;
    resizing.disconnect();
    close();
    if (!container.isConnected) clearPages(container);
  };
}
