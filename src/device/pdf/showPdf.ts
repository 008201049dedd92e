// This build also supports older browsers, since the web views of the technicians' devices aren't always up to date.
import {
  AnnotationEditorType,
  AnnotationMode,
  GlobalWorkerOptions,
  getDocument,
  version,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
import workerSrc from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url';
import { EventBus, PDFLinkService, PDFViewer } from 'pdfjs-dist/legacy/web/pdf_viewer.mjs';
import 'pdfjs-dist/legacy/web/pdf_viewer.css';
import './pdf.css';
import { toBytes } from '../base64';

GlobalWorkerOptions.workerSrc = workerSrc;

/** Further files that some documents need. `tools/pdfFiles.ts` puts them there. */
const files = `/pdfjs-${version}`;

/** The library never tries again to load its worker. So this fails before, if the device has neither it nor a connection. */
const findWorker = () => fetch(workerSrc, { cache: 'force-cache' });

export interface Pdf {
  /** With 1 a page is as wide as its container. */
  zoom: (scale: number) => void;
  /** Until the first page is drawn, all are transparent. */
  isDrawn: Promise<void>;
}

/** Removes the pages. Their pictures are large, and the browser would keep them until it tidies up. */
function clear(container: HTMLElement) {
  for (const canvas of container.querySelectorAll('canvas')) canvas.width = 0;
  container.replaceChildren();
}

/**
 * Shows a file, given as a data URL, in an element until the signal is aborted. What the element held before stays until
 * the file is read. Rejects if it can't be read.
 */
export async function showPdf(
  container: HTMLDivElement,
  source: string,
  onLink: (address: string) => void,
  signal: AbortSignal,
): Promise<Pdf> {
  await findWorker();
  signal.throwIfAborted();
  const loading = getDocument({
    data: toBytes(source.slice(source.indexOf(',') + 1)),
    cMapUrl: `${files}/cmaps/`,
    standardFontDataUrl: `${files}/standard_fonts/`,
    wasmUrl: `${files}/wasm/`,
    isEvalSupported: false,
  });
  signal.addEventListener('abort', () => loading.destroy());
  const file = await loading.promise;
  // In a damaged file there may be no page. The viewer below would wait for it forever.
  await file.getPage(1);

  // The viewer adds further elements to the container. They must not stay when the next file is shown in it.
  const pages = document.createElement('div');
  pages.className = 'pdfViewer';
  pages.style.opacity = '0';
  clear(container);
  container.append(pages);

  const eventBus = new EventBus();
  const linkService = new PDFLinkService({ eventBus });
  linkService.addLinkAttributes = (link, address) => {
    Object.assign(link, { href: address, title: address, target: '_blank', rel: 'noopener' });
    link.onclick = () => {
      onLink(address);
      return false;
    };
  };
  const viewer = new PDFViewer({
    container,
    viewer: pages,
    eventBus,
    linkService,
    // Forms can be read, but not filled in.
    annotationMode: AnnotationMode.ENABLE,
    // The editor for annotations would keep the first document in memory.
    annotationEditorMode: AnnotationEditorType.DISABLE,
    imageResourcesPath: `${files}/web/images/`,
    removePageBorders: true,
    // The library's types lack this option.
    ...{ abortSignal: signal },
  });
  const isDrawn = new Promise<void>(resolve =>
    eventBus.on('pagerendered', () => {
      pages.style.opacity = '';
      resolve();
    }),
  );
  signal.addEventListener('abort', () => {
    // The library closes a document by emptying its element. So it gets another one, since the pages stay in sight until
    // the next file is read.
    viewer.viewer = document.createElement('div');
    viewer.setDocument(null as never);
    if (!container.isConnected) clear(container);
  });
  linkService.setViewer(viewer);
  linkService.setDocument(file);
  const isReady = new Promise(resolve => eventBus.on('pagesinit', resolve));
  viewer.setDocument(file);
  await isReady;

  let scale = 1;
  const fitWidth = () => {
    viewer.currentScaleValue = 'page-width';
    viewer.currentScale *= scale;
  };
  const resizing = new ResizeObserver(fitWidth);
  resizing.observe(container);
  signal.addEventListener('abort', () => resizing.disconnect());
  return {
    isDrawn,
    zoom(asked) {
      scale = asked;
      fitWidth();
    },
  };
}
