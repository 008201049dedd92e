/*
 * Draws what stands below the head of a card: lines for the first task, the assets, the partner
 * and the address, then the dates, the chips and a footer. Lines without data and dates whose flag
 * is off are left out. An asset line looks up its asset in the store to find the number to show,
 * while the other lines get their texts as props.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { dateTime } from '~/core/dateTime';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import { useTranslation } from '~/i18n';
import { getAssetDisplayId, selectAssetById } from '~/models/assets/assets';
import { AssessmentType, type RecordOf } from '~/schema';
import { Icon } from '../Icon';
import { Row } from '../Stack';
import { Text } from '../Text';
import { setTestID, testIds } from '../testIds';
import { ExtensionFieldChips, TagChips } from './chips';

/**
 * StartDate and EndDate at this level are the planned dates. The preferred ones are the fields of
 * the same names within the order, so the two pairs are easily mixed up.
 */
export interface OrderCardBodyProps {
  order: RecordOf<'WorkOrder'>;
  /** When the work is planned. */
  StartDate?: number;
  EndDate?: number;
  assetLocationText?: { Title?: string };
  assetText?: { Title?: string };
  partnerText?: string;
  addressText?: string;
  /** By their numbers. */
  workOrderTasks?: RecordOf<'WorkOrderTask'>[];
  assessmentType?: AssessmentType;
  isPreferredDateVisible?: boolean;
  isPlannedDateVisible?: boolean;
  Tags?: string[];
  FooterComponent?: ReactNode;
  /** The card's place in its list, by which tests find its parts. */
  index?: number;
}

/** Where the work is, for whom and when. */
export function OrderCardBody({
  order,
  StartDate,
  EndDate,
  assetLocationText,
  assetText,
  partnerText,
  addressText,
  workOrderTasks = [],
  assessmentType,
  isPreferredDateVisible = false,
  isPlannedDateVisible = false,
  Tags = [],
  FooterComponent,
  index = 0,
}: OrderCardBodyProps) {
  // Only at TASK_LEVEL does the first task get a line. Otherwise the list is empty, firstTask is
  // undefined and the line is left out; OrderCardView then shows its tasks tag instead.
  const [firstTask] = assessmentType === AssessmentType.TASK_LEVEL ? workOrderTasks : [];
  // An index of 2 gives ids that end in -2. Cards without an index all count as 0 and share their
  // ids.
  const id = (name: 'tasks' | 'assetId' | 'partner' | 'address') => `${testIds.order[name]}-${index}`;
  // An order in the pool shows neither pair of dates, whatever the two flags say.
  return (
    <View style={styles.body}>
      <View style={styles.lines}>
        {firstTask && (
          <Line
            icon="task"
            text={firstTask.Title}
            caption={generateKey(firstTask.TaskCounter)}
            testID={id('tasks')}
          />
        )}
        {!!assetLocationText?.Title && (
          <AssetLine icon="cog" id={order.AssetLocationId} title={assetLocationText.Title} />
        )}
        {!!assetText?.Title && (
          <AssetLine icon="qrcode" id={order.AssetId} title={assetText.Title} testID={id('assetId')} />
        )}
        {!!partnerText && <Line icon="account" text={partnerText} testID={id('partner')} />}
        {!!addressText && <Line icon="map-marker" text={addressText} testID={id('address')} />}
      </View>
      {!order.IsPoolOrder && (isPreferredDateVisible || isPlannedDateVisible) && (
        <View style={styles.lines}>
          {isPreferredDateVisible && <Dates kind="preferred" start={order.StartDate} end={order.EndDate} />}
          {isPlannedDateVisible && <Dates kind="planned" start={StartDate} end={EndDate} />}
        </View>
      )}
      <ExtensionFieldChips order={order} />
      {Tags.length > 0 && <TagChips tags={Tags} />}
      {FooterComponent}
    </View>
  );
}

interface LineProps {
  icon: IconName;
  text?: string;
  caption?: string;
  testID?: string;
}

/** A word that doesn't fit into half a line. */
const longWord = /[^\s-]{16}/;

/**
 * A text with 16 characters in a row that are neither spaces nor hyphens takes the full width, as
 * it has no place to break within half of it. "Circulation pump 3" keeps to half, because its
 * longest word has 11 letters.
 */
const Line = ({ icon, text = '', caption, testID }: LineProps) => (
  <Row align="flex-start" style={[styles.line, longWord.test(text) && styles.wide]}>
    <Icon name={icon} size={18} color="grey700" />
    <View style={styles.text}>
      <Text type="body2" {...setTestID(testID)}>
        {text}
      </Text>
      {!!caption && (
        <Text type="caption" color="grey700">
          {caption}
        </Text>
      )}
    </View>
  </Row>
);

/** An asset by the number that people know, and its name. */
function AssetLine({ id, title, ...line }: { id?: string; title: string; icon: IconName; testID?: string }) {
  // If the asset yields no number, the id from the order stands in for it, so the line still shows
  // something beside the name.
  const asset = useSelector((state: RootState) => selectAssetById(state, id));
  return <Line {...line} text={generateKey(getAssetDisplayId(asset) || id)} caption={title} />;
}

/**
 * The key of a caption is put together from kind and position, as in plannedStartDate, so a
 * further kind needs both its texts in the translations.
 */
function Dates({ kind, start, end }: { kind: 'planned' | 'preferred'; start?: number; end?: number }) {
  const { t } = useTranslation('commons');
  // The office can have stored 0 for a date that isn't set.
  const dates = [start, end].map(date => dateTime(date || Number.NaN));
  // Both dates must be valid. With a proper start and an end of 0, the 0 becomes NaN and then an
  // invalid date, and the whole pair is left out.
  if (!dates.every(date => date.isValid())) return null;
  return (
    <Row align="flex-start" style={styles.dates}>
      {dates.map((date, index) => (
        <View key={index ? 'end' : 'start'} style={styles.date}>
          <Text type="caption" color="grey700">
            {t(`${kind}${index ? 'End' : 'Start'}Date`)}
          </Text>
          <Text type={kind === 'planned' ? 'h7' : 'body2'}>{date.toDateTimeFormat()}</Text>
        </View>
      ))}
    </Row>
  );
}

/**
 * Two lines of 45% leave 10% for the gap of 16, so they fit side by side from a width of 160 on. A
 * pair of dates starts from 280, which holds 120 + 16 + 120 = 256; both pairs share a row from 280
 * + 16 + 280 = 576 on.
 */
const styles = StyleSheet.create({
  body: { gap: 10 },
  lines: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 8 },
  /** Two stand side by side. */
  line: { flexGrow: 1, flexBasis: '45%', gap: 8 },
  wide: { flexBasis: '100%' },
  text: { flex: 1 },
  dates: { flexGrow: 1, flexBasis: 280, maxWidth: '100%', flexWrap: 'wrap', columnGap: 16, rowGap: 8 },
  /** No date is broken, however large the texts are set. The types don't know this width. */
  date: { flexGrow: 1, flexBasis: 120, minWidth: 'min-content' as 'auto' },
});
