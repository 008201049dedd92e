import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { registerRowBoundary } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { navigationRef } from '~/routing/navigationRef';
import { Card } from './Card';
import { ErrorBoundary, type FallbackProps } from './ErrorBoundary';
import { ErrorFallback } from './ErrorFallback';
import { Icon } from './Icon';
import { Row } from './Stack';
import { Text } from './Text';

interface Props {
  /** Names the part and its record in the error log: "a card of the order 4711". */
  getName: () => string;
  children?: ReactNode;
}

/** Wraps a screen. If it can't be drawn, the header, the menu and all other screens stay. */
export const ScreenBoundary = (props: Props) => <ErrorBoundary {...props} Fallback={FailedScreen} />;

/** Wraps a screen that has no header around it. */
export const RootScreenBoundary = (props: Props) => <ErrorBoundary {...props} Fallback={FailedRootScreen} />;

/** Wraps a card or a row, so that the others stay if it can't be drawn. */
export const CardBoundary = (props: Props) => <ErrorBoundary {...props} Fallback={FailedCard} />;
registerRowBoundary(CardBoundary);

function FailedScreen(props: FallbackProps & { onClose?: () => void }) {
  const { t } = useTranslation('screens:Error');
  useRetry(props);
  return <ErrorFallback {...props} advice={t('advice')} />;
}

const FailedRootScreen = (props: FallbackProps) => (
  <FailedScreen {...props} onClose={navigationRef.canGoBack() ? () => navigationRef.goBack() : undefined} />
);

function FailedCard(props: FallbackProps) {
  const { t } = useTranslation('screens:Error');
  useRetry(props);
  return (
    <Card onPress={props.resetError}>
      <Row style={styles.failure}>
        <Icon name="refresh" />
        <Text type="body2" style={styles.text}>
          {t('advice')}
        </Text>
      </Row>
    </Card>
  );
}

/** Draws the part again for another record, and after each reload, which may have brought a better one. */
function useRetry({ resetError, getName }: FallbackProps) {
  const name = useSelector(getName);
  const isReloading = useSelector(({ loading }: RootState) => loading.effects.app.syncAppData);
  const failed = useRef({ name, isReloading });
  useEffect(() => {
    const { current } = failed;
    failed.current = { name, isReloading };
    if (name !== current.name || (current.isReloading && !isReloading)) resetError();
  });
}

const styles = StyleSheet.create({ failure: { flex: 1, gap: 10 }, text: { flex: 1 } });
