// The build for older browsers: the web views on the technicians' devices aren't always the newest.
import { AnnotationMode, GlobalWorkerOptions, getDocument, version } from 'pdfjs-dist/legacy/build/pdf.mjs';
import workerSrc from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url';
import { EventBus, PDFLinkService, PDFViewer } from 'pdfjs-dist/legacy/web/pdf_viewer.mjs';
import 'pdfjs-dist/legacy/web/pdf_viewer.css';
import './pdf.css';
import { toBytes } from '../base64';

GlobalWorkerOptions.workerSrc = workerSrc;

/** What some documents need besides; `tools/pdfFiles.ts` puts it there. */
const files = import.meta.env.DEV ? '/node_modules/pdfjs-dist' : `/pdfjs-${version}`;

export interface Pdf {
  /** At 1 a page is as wide as its frame. */
  zoom: (scale: number) => void;
}

/** Shows a file, given as a data URL, inside an element until the signal comes. Rejects when it can't be read. */
export async function showPdf(
  container: HTMLDivElement,
  source: string,
  onLink: (address: string) => void,
  signal: AbortSignal,
): Promise<Pdf> {
  const loading = getDocument({
    data: toBytes(source.slice(source.indexOf(',') + 1)),
    cMapUrl: `${files}/cmaps/`,
    standardFontDataUrl: `${files}/standard_fonts/`,
    wasmUrl: `${files}/wasm/`,
    isEvalSupported: false,
  });
  signal.addEventListener('abort', () => loading.destroy());
  const file = await loading.promise;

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
    eventBus,
    linkService,
    // Forms can be read, but not filled in.
    annotationMode: AnnotationMode.ENABLE,
    imageResourcesPath: `${files}/web/images/`,
    removePageBorders: true,
    // The types of the library don't know it.
    ...{ abortSignal: signal },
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
    zoom(asked) {
      scale = asked;
      fitWidth();
    },
  };
}
