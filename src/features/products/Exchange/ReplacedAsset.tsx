/*
 * Offers the order's candidate assets as radio buttons, headed by a main choice that replaces none
 * of them. The choice is written to the form as `assetId`. Assets that other units replace are
 * read from the store and disabled, so a change staged elsewhere shows here at once.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import { FormInputs } from '~/components/form';
import { Spinner } from '~/components/Spinner';
import { distinct } from '~/core/helpers/lists';
import { generateKey } from '~/core/labels';
import type { AnyControl } from '~/headless/forms/useForm';
import { useTranslation } from '~/i18n';
import type { AssetRow } from '~/models/assets/assetRows';
import { selectComponents } from '../models/orderParts';
import type { ExchangeComponent } from '../rules/units';

const { Form, RadioSelect } = FormInputs;

interface ReplacedAssetProps {
  control: AnyControl;
  component: ExchangeComponent;
  /** Undefined while they load. */
  assets?: AssetRow[];
  isLocked: boolean;
}

/** Which asset of the order the unit replaces, if any. Each can only be replaced once. */
export function ReplacedAsset({ control, component, assets, isLocked }: ReplacedAssetProps) {
  const { t } = useTranslation('screens');
  // The unit itself is left out, or its own asset would be barred to it.
  const others = useSelector(selectComponents).filter(
    ({ componentId }) => componentId !== component.componentId,
  );
  // What is staged outweighs what is stored, also when it names no asset. If another unit had A-17
  // stored and the main choice is staged for it now, A-17 is free again.
  const taken = distinct(
    others.map(({ exchangeData, staged }) =>
      staged ? staged.component?.replacement?.AssetId : exchangeData?.PreviousAssetId,
    ),
  );
  const title = t('ComponentExchange.select');
  if (!assets) return <Spinner />;

  // Keeps the order of `assets`, as the labels below look up their title by index.
  const items = assets.map(({ Asset: { AssetId = '', Title }, AssetTexts }) => ({
    key: AssetId,
    value: AssetId,
    title: AssetTexts.Title || Title || AssetId,
    disabled: taken.includes(AssetId),
  }));
  // The empty value matches the `assetId` with which the form opens when nothing is replaced, so
  // this entry is then the chosen one. It comes first in the values and in the labels alike.
  const main = { key: 'main', value: '', title: t('ComponentExchange.main') };
  return (
    <Card dir="column" title={title}>
      <Form control={control} name="assetId">
        <RadioSelect
          aria-label={title}
          disabled={isLocked}
          marksDisabled={false}
          values={[main, ...items]}
          LeftComponents={[
            <Text key="main" type="body2">
              {main.title}
            </Text>,
            ...assets.map(({ Asset }, index) => (
              <View key={Asset.AssetId} style={styles.asset}>
                <Text type="body2">{items[index]?.title}</Text>
                <Text type="caption" color="black60">
                  {distinct([generateKey(Asset.ProductId), generateKey(Asset.SerialNumber)]).join(' · ')}
                </Text>
              </View>
            )),
          ]}
        />
      </Form>
    </Card>
  );
}

const styles = StyleSheet.create({ asset: { flexShrink: 1 } });
