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
import { clearPages } from './clearPages';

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
  /**
   * The browser's graphics process has died, and with it the drawn pages and the pictures that the library has read. Only
   * a file that is opened again has them.
   */
  isLost: Promise<void>;
}

/** Finds the topmost page in sight, and where in it the view begins. */
function findPlace(container: HTMLElement) {
  const { scrollTop, scrollLeft } = container;
  const pages = [...container.querySelectorAll<HTMLElement>('.page')];
  const index = pages.findIndex(page => page.offsetTop + page.offsetHeight > scrollTop);
  return { index, top: scrollTop - (pages[index]?.offsetTop ?? 0), left: scrollLeft };
}

/**
 * Shows a file, given as a data URL, in an element until the signal is aborted. What the element held before stays until
 * the file is read. If it was the same file, the user goes on reading at the same place. Rejects if it can't be read.
 */
export async function showPdf(
  container: HTMLDivElement,
  source: string,
  onLink: (address: string) => void,
  signal: AbortSignal,
  isSame: boolean,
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
  let place = isSame ? findPlace(container) : undefined;
  clearPages(container);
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
  const isLost = new Promise<void>(resolve =>
    pages.addEventListener('contextrestored', () => resolve(), { capture: true, signal }),
  );
  signal.addEventListener('abort', () => {
    // The library closes a document by emptying its element. So it gets another one, since the pages stay in sight until
    // the next file is read.
    viewer.viewer = document.createElement('div');
    viewer.setDocument(null as never);
  });
  linkService.setViewer(viewer);
  linkService.setDocument(file);
  const isReady = new Promise(resolve => eventBus.on('pagesinit', resolve));
  viewer.setDocument(file);
  await isReady;

  let scale = 1;
  /** The width of the container and the scale for which the pages are drawn. */
  let fitted = '';
  function fitWidth() {
    const { clientWidth } = container;
    // A hidden container has no width.
    if (!clientWidth) return;
    const asked = `${clientWidth} ${scale}`;
    // While the container was hidden, the library has drawn no further pages.
    if (asked === fitted) return viewer.update();
    fitted = asked;
    viewer.currentScaleValue = 'page-width';
    viewer.currentScale *= scale;
  }
  const resizing = new ResizeObserver(fitWidth);
  resizing.observe(container);
  signal.addEventListener('abort', () => resizing.disconnect());
  return {
    isDrawn,
    isLost,
    zoom(asked) {
      scale = asked;
      fitWidth();
      const page = place && viewer.getPageView(place.index)?.div;
      if (place && page) container.scrollTo(place.left, page.offsetTop + place.top);
      place = undefined;
    },
  };
}
