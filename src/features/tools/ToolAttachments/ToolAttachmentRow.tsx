import { useEffect, useState } from 'react';
import { FramedRow } from '~/components/FramedList';
import { Spinner } from '~/components/Spinner';
import { getFullBase64 } from '~/core/helpers/files';
import type { BlobEntry } from '~/platform';
import { RoundPicture } from '../RoundPicture';
import { getAttachmentBlob } from './toolFiles';
import type { ToolDocument } from './useQueryAllAttachments';

export type DocumentFile = Partial<BlobEntry>;

interface ToolAttachmentRowProps {
  document: ToolDocument;
  /** Opens the file once it is there. */
  open: (file: Promise<DocumentFile | undefined>) => Promise<void>;
}

/** A document of a tool. The row fetches its file as soon as it shows. */
export function ToolAttachmentRow({ document, open }: ToolAttachmentRowProps) {
  const [file, setFile] = useState<DocumentFile>();
  const [isOpening, setOpening] = useState(false);

  async function load(isAwaited: boolean) {
    const found = file ?? (await getAttachmentBlob(document, isAwaited));
    // The load in the background can fail after the one of a press.
    if (found) setFile(found);
    return found;
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: a row stays with its document
  useEffect(() => void load(false), []);

  const press = () => {
    setOpening(true);
    open(load(true)).finally(() => setOpening(false));
  };
  const isPicture = file?.mimeType !== 'application/pdf';
  return (
    <FramedRow
      left={
        <RoundPicture
          source={isPicture ? getFullBase64(file?.base64Data ?? '', file?.mimeType || 'image/png') : ''}
          size={32}
        />
      }
      title={document.Description ?? ''}
      right={isOpening && <Spinner />}
      onPress={press}
    />
  );
}
