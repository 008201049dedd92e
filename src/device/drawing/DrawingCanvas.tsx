import {
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { createDrawing, type Stroke } from './drawing';

export type { Stroke };

export interface DrawingHandle {
  getStrokes(): Stroke[];
  /** Adds a stroke that was there before. */
  add(stroke: Stroke): void;
  undo(): void;
  clear(): void;
  /**
   * The picture with the strokes over it, as a data address. A picture without strokes is answered unchanged. The browser
   * can't write every type, so take the real one from the address. A picture keeps its size, unless `keepsSize` is false. Then
   * it gets one that suits the screen. Undefined if the browser could not write the picture: tell the user, and keep what was
   * stored before.
   */
  toPicture(type: string, keepsSize?: boolean): string | undefined;
}

interface DrawingCanvasProps {
  ref?: Ref<DrawingHandle>;
  /** The picture under the strokes, as a data address. Another picture starts without strokes. */
  picture?: string;
  color?: string;
  strokeWidth?: number;
  disabled?: boolean;
  /** The name for screen readers. */
  label?: string;
  onStart?: () => void;
  /** Called after each stroke that the user has drawn. */
  onEnd?: () => void;
  /** Called after a stroke was undone or added again. */
  onEdit?: () => void;
  /** Called once the picture shows. Before that nothing can be drawn. */
  onLoad?: () => void;
  /** Called if the picture can't be read. */
  onError?: () => void;
}

/** Fills its parent, and lets the user draw on it or on a picture in it. */
export const DrawingCanvas = (props: DrawingCanvasProps) => <Canvas key={props.picture} {...props} />;

function Canvas({ ref, picture, color = 'black', strokeWidth = 2, ...props }: DrawingCanvasProps) {
  const { disabled = false, label, onEdit } = props;
  const box = useRef<HTMLDivElement>(null);
  const canvas = useRef<HTMLCanvasElement>(null);
  const ground = useRef<HTMLImageElement>(null);
  const [drawing] = useState(createDrawing);
  const image = useImage(picture, props);
  const onStart = useEffectEvent(() => props.onStart?.());
  const onEnd = useEffectEvent(() => props.onEnd?.());

  const isReady = !picture || Boolean(image);
  useLayoutEffect(() => {
    if (!canvas.current) return;
    return drawing.attach(
      canvas.current,
      () => onStart(),
      // The next press can wait already, and must find a form that knows the last stroke.
      () => flushSync(() => onEnd()),
    );
  }, [drawing]);
  useLayoutEffect(() => drawing.setPen({ color, width: strokeWidth }));

  useLayoutEffect(() => {
    const [frame, element] = [box.current, canvas.current];
    if (!frame || !element) return;
    const resize = () => {
      const size = fitInto(frame, image);
      // A hidden screen has no size. The strokes stay as they are until it is shown again.
      if (!size.width || !size.height) return drawing.hide();
      const style = { width: `${size.width}px`, height: `${size.height}px` };
      Object.assign(element.style, style);
      Object.assign(ground.current?.style ?? {}, style);
      drawing.resize(element, size);
    };
    resize();
    const resizing = new ResizeObserver(resize);
    resizing.observe(frame);
    return () => resizing.disconnect();
  }, [drawing, image]);

  useImperativeHandle(
    ref,
    () => ({
      getStrokes: drawing.getStrokes,
      add(stroke) {
        drawing.add(stroke);
        onEdit?.();
      },
      undo() {
        drawing.undo();
        onEdit?.();
      },
      clear: drawing.clear,
      toPicture: (type, keepsSize) =>
        picture && !drawing.getStrokes().length
          ? picture
          : drawing.toPicture(type === 'image/jpg' ? 'image/jpeg' : type, image, keepsSize),
    }),
    [drawing, picture, image, onEdit],
  );

  return (
    <div ref={box} style={{ position: 'absolute', inset: 0, display: 'grid', placeItems: 'center' }}>
      {image && <img ref={ground} src={picture} alt="" style={layer} />}
      <canvas
        ref={canvas}
        role="img"
        aria-label={label}
        style={{ ...layer, pointerEvents: disabled || !isReady ? 'none' : 'auto' }}
      />
    </div>
  );
}

/** Puts the picture and the canvas on top of each other. They get their size as soon as there is room for them. */
const layer = { gridArea: '1 / 1', width: 0, height: 0 };

/** Loads the picture. Undefined until it can be drawn. */
function useImage(picture: string | undefined, handlers: DrawingCanvasProps) {
  const [image, setImage] = useState<HTMLImageElement>();
  const onLoad = useEffectEvent(() => handlers.onLoad?.());
  const onError = useEffectEvent(() => handlers.onError?.());
  useEffect(() => {
    if (!picture) return;
    let isWanted = true;
    const loading = new Image();
    loading.src = picture;
    loading.decode().then(
      () => isWanted && setImage(loading),
      () => isWanted && onError(),
    );
    return () => {
      isWanted = false;
    };
  }, [picture]);
  // By now the canvas has the picture's size.
  useEffect(() => {
    if (image) onLoad();
  }, [image]);
  return image;
}

/** The largest size with the picture's proportions that fits into the box; the box's own size without a picture. */
function fitInto({ clientWidth, clientHeight }: HTMLElement, image?: HTMLImageElement) {
  if (!image) return { width: clientWidth, height: clientHeight };
  const factor = Math.min(clientWidth / image.naturalWidth, clientHeight / image.naturalHeight);
  return { width: image.naturalWidth * factor, height: image.naturalHeight * factor };
}
