import { type RefObject, useRef, useState } from 'react';
import { report } from '~/core/report';
import type { DrawingHandle, Stroke } from '~/device/drawing/DrawingCanvas';
import { useTranslations } from '../config';
import { colors } from './ColorPicker';

/**
 * What the tools and the canvas of a picture editor have in common:
 *
 *     const editor = usePictureEditor(picture);
 *     <EditImageActions {...editor.tools} handleDelete={…} />
 *     <DrawingCanvas {...editor.canvas} />
 *     <Button disabled={!editor.isReady} onPress={() => save(editor.getPicture(mimeType))} />
 */
export function usePictureEditor(picture: string, canvas?: RefObject<DrawingHandle | null>) {
  const texts = useTranslations().screensImageEditor;
  const ownCanvas = useRef<DrawingHandle>(null);
  const canvasRef = canvas ?? ownCanvas;
  const [color, setColor] = useState(colors.red_0);
  const [strokeWidth, setStrokeWidth] = useState(5);
  // Both belong to a picture, since another one may follow in the same editor.
  const [drawn, setDrawn] = useState<{ on: string; strokes: Stroke[] }>();
  const [isDrawnOn, setDrawnOn] = useState(false);
  const [loaded, setLoaded] = useState<string>();
  const pathList = drawn?.on === picture ? drawn.strokes : [];
  const isReady = loaded === picture;
  const getStrokes = () => canvasRef.current?.getStrokes() ?? [];
  const look = () => setDrawnOn(getStrokes().length > 0);
  return {
    /** False until the picture shows, and for good if it can't be read. */
    isReady,
    /** False again once all strokes are undone. */
    isDrawnOn: isDrawnOn && pathList.length > 0,
    tools: { color, setColor, strokeWidth, setStrokeWidth, canvasRef, pathList, disabled: !isReady },
    canvas: {
      ref: canvasRef,
      picture,
      label: texts.navHeader,
      color,
      strokeWidth,
      onEnd: () => {
        setDrawn({ on: picture, strokes: getStrokes() });
        look();
      },
      onEdit: look,
      onLoad: () => setLoaded(picture),
      onError: () => report('error', 'screens:Error.description'),
    },
    /**
     * The picture with the strokes on it, as a data address, in this type if the browser can write it. Undefined if the browser
     * could not write the picture.
     */
    getPicture: (mimeType: string) => canvasRef.current?.toPicture(mimeType),
  };
}
