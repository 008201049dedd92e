import { askToLoseInput } from '~/core/questions';
import type { DrawingHandle } from '~/device/drawing/DrawingCanvas';

/** Closes a sheet that somebody draws on. If there are strokes, it first asks whether they may be lost. */
export async function leaveDrawing(canvas: DrawingHandle | null, close: () => void) {
  if (!canvas?.getStrokes().length || (await askToLoseInput())) close();
}
