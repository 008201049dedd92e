import { ask } from '~/core/questions';
import type { DrawingHandle } from '~/device/drawing/DrawingCanvas';
import { getGlobalT } from '~/i18n';

/** Closes a sheet that somebody draws on. If there are strokes, it first asks whether they may be lost. */
export async function leaveDrawing(canvas: DrawingHandle | null, close: () => void) {
  const t = getGlobalT();
  const [title, text] = [
    t('screens:MeterReadingProcess.alert.title'),
    t('screens:MeterReadingProcess.alert.subtitle'),
  ];
  if (!canvas?.getStrokes().length || (await ask(title, text, { text: t('commons:continue') }))) close();
}
