import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import { ownColour } from '~/headless/ownColour';
import { useTranslation } from '~/i18n';
import type { DocumentContainer, StoredDocument } from '~/models/attachments/documents';
import type { ERoute } from '~/schema';
import { Card } from '../Card';
import { Icon } from '../Icon';
import { Spinner } from '../Spinner';
import { Text } from '../Text';
import { theme } from '../theme';
import { useProgress } from '../useProgress';
import { useDocumentFile } from './useDocumentFile';

interface DocumentRowProps {
  container: DocumentContainer;
  document: StoredDocument;
  icon?: IconName;
  /** The screen that stays beside the document on a tablet. By default the list of documents. */
  move?: ERoute;
}

/** A document with a mark whether it is on the device. A press opens it, and fetches it if need be. */
export function DocumentRow({ container, document, icon = 'file-document-outline', move }: DocumentRowProps) {
  const { t } = useTranslation();
  const { DocumentId, Description = '', MetaInformation } = document;
  const isShown = useSelector(({ documents }: RootState) => documents.selectedId === DocumentId);
  const { isHere, isFetching, error, open } = useDocumentFile(container, document, move);
  const progress = useProgress(isFetching);
  return (
    <View>
      <Card
        type="navigation"
        icon={icon}
        title={[Description, MetaInformation?.Extension].filter(Boolean).join('.')}
        focused={isShown}
        onPress={() => isShown || open()}
        Right={<Mark isFetching={isFetching} hasFailed={!!error} isHere={isHere} />}
      >
        {/* Beside the title there is too little room on a phone. */}
        {!!error && (
          <Text type="body1" color="red500">
            {t(error)}
          </Text>
        )}
      </Card>
      {progress > 0 && <View {...ownColour} style={[styles.progress, { width: `${progress}%` }]} />}
    </View>
  );
}

function Mark({ isFetching, hasFailed, isHere }: Record<'isFetching' | 'hasFailed' | 'isHere', boolean>) {
  if (isFetching) return <Spinner />;
  if (hasFailed) return <Icon name="alert-circle" color="red500" />;
  return isHere ? <Icon name="cloud-check" color="main" /> : <Icon name="cloud-download" color="grey500" />;
}

const styles = StyleSheet.create({
  progress: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    borderRadius: 4,
    backgroundColor: theme.colors.main,
    opacity: 0.2,
    pointerEvents: 'none',
  },
});
