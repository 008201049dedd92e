import { useRef, useState } from 'react';
import { report } from '~/core/report';
import type { DrawingHandle, Stroke } from '~/device/drawing/DrawingCanvas';
import { colors } from './ColorPicker';

/**
 * What the tools and the canvas of a picture editor have in common. Another picture starts anew in a component with
 * another `key`.
 *
 *     const editor = usePictureEditor(picture);
 *     <EditImageActions {...editor.tools} handleDelete={…} />
 *     <DrawingCanvas {...editor.canvas} />
 *     <Button disabled={!editor.isReady} onPress={() => save(editor.getPicture(mimeType))} />
 */
export function usePictureEditor(picture: string) {
  const canvasRef = useRef<DrawingHandle>(null);
  const [color, setColor] = useState(colors.red_0);
  const [strokeWidth, setStrokeWidth] = useState(5);
  const [pathList, setPathList] = useState<Stroke[]>([]);
  const [isReady, setReady] = useState(false);
  return {
    /** False until the picture shows, and for good if it can't be read. */
    isReady,
    tools: { color, setColor, strokeWidth, setStrokeWidth, canvasRef, pathList, disabled: !isReady },
    canvas: {
      ref: canvasRef,
      picture,
      color,
      strokeWidth,
      onEnd: () => setPathList(canvasRef.current?.getStrokes() ?? []),
      onLoad: () => setReady(true),
      onError: () => report('error', 'screens:Error.description'),
    },
    /** The picture with the strokes on it, as a data address, in this type if the browser can write it. */
    getPicture: (mimeType: string) => canvasRef.current?.toPicture(mimeType) ?? picture,
  };
}
