/*
 * Draws the comments, documents, products and times of a past order, one card for each kind. The
 * cards only get lists from the answer of the cloud and write nothing back. Names of users and
 * kinds of comments are looked up in the store by row components of their own, since a hook can't
 * be called inside a loop. Times are first joined into lines by groupTimes.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Column, Icon, Row, Tag, Text } from '~/components';
import { DocumentRow } from '~/components/cards/DocumentRow';
import type { ThemeColor } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { getExtension } from '~/core/helpers/files';
import { numberOf } from '~/core/helpers/numbers';
import { generateKey, getAmountLabel } from '~/core/labels';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import { i18n, useTranslation } from '~/i18n';
import { selectUserName } from '~/models/people/users';
import { selectCommentType } from '~/models/types/commentTypes';
import { ERoute, EStagedProductMode, type RecordOf } from '~/schema';
import type { ConfirmedProduct } from '../answers';
import { groupTimes } from './groupTimes';

/**
 * Colours by the CommentType as it is sent, not by its translated label. Other types are drawn in
 * grey700.
 */
const colorMap: Record<string, ThemeColor> = {
  EXTERNAL: 'purple500',
  INTERNAL: 'lightBlue500',
  UNKNOWN: 'white',
};

export function HistoryCommentsCard({ data }: { data: RecordOf<'Comment'>[] }) {
  const { t } = useTranslation('cards');
  return (
    <Card dir="column" icon="comment-text-outline" title={t('comments.title')}>
      <Column style={styles.rows}>
        {data.map(comment => (
          <HistoryCommentRow key={comment.CommentId} comment={comment} />
        ))}
      </Column>
    </Card>
  );
}

function HistoryCommentRow({ comment }: { comment: RecordOf<'Comment'> }) {
  const { CommentType = '', Text: text, ChangeControl } = comment;
  const author = useSelector((state: RootState) => selectUserName(state, ChangeControl?.UserId));
  // A missing, unreadable or zero stamp is passed on as undefined, so that dateTime never gets
  // NaN.
  const time = dateTime(Number(ChangeControl?.TimeStamp) || undefined).toTimeFormat();
  // The description in the store comes first. Otherwise the first dot of the type is turned into
  // the colon that separates namespace and key in i18next: 'a.b' is looked up as key b in
  // namespace a. If there is no such text, the type itself is the label.
  const { Description } = useSelector((state: RootState) => selectCommentType(state, CommentType));
  // A type can also name one of the app's own texts.
  const type =
    Description || i18n.t(CommentType.replace('.', ':'), { ns: 'comment', defaultValue: CommentType });
  // The filter drops an empty author or time, so no dash is left hanging beside the other.
  return (
    <View>
      <Row justify="space-between" style={styles.line}>
        <Text type="body2" color="grey700" style={styles.text}>
          {[author, time].filter(Boolean).join(' - ')}
        </Text>
        {!!type && <Tag color={colorMap[CommentType] ?? 'grey700'} label={type} titleProps={caption} />}
      </Row>
      <Text type="caption" color="primary">
        {text}
      </Text>
    </View>
  );
}

/**
 * Looked up by what getExtension makes of the MIME type. For types not listed here DocumentRow
 * gets an undefined icon.
 */
const documentIcons: Record<string, IconName> = {
  pdf: 'file-pdf-box',
  png: 'file-jpg-box',
  jpg: 'file-jpg-box',
  jpeg: 'file-jpg-box',
};

export function HistoryDocumentsCard({ data }: { data: RecordOf<'WorkOrderAttachment'>[] }) {
  const { t } = useTranslation('cards');
  return (
    <Card dir="column" icon="file-document-outline" title={t('documents.title')} disableChildrenPadding>
      {data.map(document => {
        // An extension that was sent wins. Otherwise the part after the slash is taken, so
        // 'image/png' gives 'png', and an empty type gives undefined.
        const { MimeType = '', Extension } = document.MetaInformation ?? {};
        // A copy, since the document belongs to the answer that the screen still holds.
        const MetaInformation = {
          ...document.MetaInformation,
          Extension: Extension || MimeType.split('/')[1],
        };
        return (
          <DocumentRow
            key={document.DocumentId}
            container="WorkOrderAttachment"
            document={{ ...document, MetaInformation }}
            icon={documentIcons[getExtension(MimeType)]}
            move={ERoute.HISTORY}
          />
        );
      })}
    </Card>
  );
}

export function HistoryProductsCard({ data }: { data: ConfirmedProduct[] }) {
  const { t } = useTranslation();
  return (
    <Card dir="column" icon="tools" title={t('cards:products.title')}>
      <Column style={styles.rows}>
        {data.map(({ productConfirmation = {}, productText }, place) => {
          // An entry may come with a text but no confirmation. It is still listed, with the
          // quantity 0.
          const { ProductConfirmationId, ProductId, Quantity, Type, Unit } = productConfirmation;
          const quantity = numberOf(Quantity) || 0;
          // Returned products count as negative: 3 returned are shown as -3. The check for a
          // quantity keeps 0 from becoming -0.
          const value = Type === EStagedProductMode.RETURN && quantity ? -quantity : quantity;
          // The place in the list serves as key when there is no id. That is enough here because
          // the list is never reordered. A quantity without a unit gets the general text for
          // units.
          return (
            <Row key={ProductConfirmationId ?? place.toString()} justify="space-between" style={styles.line}>
              <Column align="flex-start" style={styles.text}>
                <Text type="caption" color="primary">
                  {productText?.Text}
                </Text>
                <Tag type="contained" background="grey300" color="grey700" label={generateKey(ProductId)} />
              </Column>
              <Text type="body2">{Unit ? getAmountLabel(value, Unit) : t('commons:units', { value })}</Text>
            </Row>
          );
        })}
      </Column>
    </Card>
  );
}

/**
 * The formatted date is both the heading and what groupTimes groups by. All times with the same
 * date thus share one block, and `day` is unique as a key.
 */
export function HistoryTimesCard({ data }: { data: RecordOf<'TimeConfirmation'>[] }) {
  const { t } = useTranslation('cards');
  return (
    <Card dir="column" icon="clipboard-clock-outline" title={t('times.title')}>
      <Column style={styles.rows}>
        {groupTimes(data, stamp => dateTime(stamp).toDateFormat()).map(([day, lines]) => (
          <View key={day}>
            <Text type="body2">{day}</Text>
            {lines.map((line, place) => (
              <HistoryTimeRow key={place.toString()} {...line} />
            ))}
          </View>
        ))}
      </Column>
    </Card>
  );
}

/**
 * One line can stand for several confirmations, so their texts aren't shown. The icon only tells
 * that at least one of them has a text, and its label says so to screen readers.
 */
function HistoryTimeRow({ userId, minutes, hasText }: { userId: string; minutes: number; hasText: boolean }) {
  const { t } = useTranslation('cards');
  const name = useSelector((state: RootState) => selectUserName(state, userId));
  return (
    <Row justify="space-between" style={styles.line}>
      <Text type="caption" color="primary" numberOfLines={1} style={styles.text}>
        {name}
      </Text>
      {hasText && (
        <View role="img" aria-label={t('times.comment')}>
          <Icon name="comment" size={16} color="lightBlue500" />
        </View>
      )}
      <Text type="caption">{dateTime(minutes).getTotalDuration()}</Text>
    </Row>
  );
}

/**
 * Kept outside the row, so every Tag gets the same object at each render. It may stand below its
 * use because it is read only when a row renders.
 */
const caption = { type: 'caption' } as const;

const styles = StyleSheet.create({
  rows: { gap: 12 },
  line: { gap: 8, minHeight: 24 },
  text: { flex: 1 },
});
