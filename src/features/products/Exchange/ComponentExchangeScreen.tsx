import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { schemaBuilder, useForm, useUnsavedInput } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { getGlobalT, useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { ProductSectionCard } from '../components/ProductSectionCard';
import { selectComponent, selectConfirmations } from '../models/orderParts';
import { type ExchangeComponent, isExchangeLocked } from '../rules/components';
import { isBatchRow } from '../rules/rows';
import { ReplacedAsset } from './ReplacedAsset';
import { SerialFields } from './SerialFields';
import { useCandidates } from './useCandidates';

const { object, string } = schemaBuilder;

/** One unit that is built in: its serial number, and the asset that it replaces. */
export function ComponentExchangeScreen() {
  const { componentId } = useRouteParams(ERoute.COMPONENT_EXCHANGE);
  const component = useSelector((state: RootState) => selectComponent(state, componentId));
  return component ? <ComponentExchange component={component} /> : null;
}

function ComponentExchange({ component }: { component: ExchangeComponent }) {
  const { componentId, exchangeData, Planned } = component;
  const { isLocked: isShownOnly = false } = useRouteParams(ERoute.COMPONENT_EXCHANGE);
  const { t } = useTranslation();
  const navigation = useNavigation();
  const assets = useCandidates(component.Product);
  const [schema] = useState(() => getSchema(component));
  const [defaultValues] = useState(() => getValues(component));
  const { control, formState, handleSubmit, setValue } = useForm({ schema, defaultValues });
  const close = useUnsavedInput(formState.isDirty);
  const { componentExchange } = store.dispatch;
  const isLocked = isShownOnly || isExchangeLocked(exchangeData);

  const save = handleSubmit(async ({ serialId, batchId, assetId }) => {
    const { former } = defaultValues;
    const replacement = assetId === former?.AssetId ? former : findAsset(assetId);
    await componentExchange.stageComponent({ componentId, serialId, batchId, replacement });
    close(() => navigation.navigate(ERoute.PRODUCTS_FORM));
  });
  const findAsset = (id: string) => assets?.find(({ Asset }) => Asset.AssetId === id)?.Asset;

  async function remove() {
    close();
    await componentExchange.removeComponent(componentId);
  }

  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.cards}>
        <ProductSectionCard
          title={t(Planned ? 'screens:ComponentExchange.planned' : 'screens:ComponentExchange.unplanned')}
          icon="playlist-plus"
          Right={
            !Planned &&
            !isLocked && <Button type="text" color="red500" label={t('commons:delete')} onPress={remove} />
          }
        >
          <SerialFields
            control={control}
            component={component}
            isLocked={isLocked}
            onBatchFound={batchId => setValue('batchId', batchId, { shouldDirty: true })}
          />
        </ProductSectionCard>
        <ReplacedAsset control={control} component={component} assets={assets} isLocked={isLocked} />
      </KeyboardAwareScrollView>
      <ActionFooter onCancel={navigation.goBack} onSubmit={isLocked ? undefined : save} />
    </View>
  );
}

function getSchema(component: ExchangeComponent) {
  const t = getGlobalT();
  const batchId = string().label(t('screens:ProductsBatchList.batch'));
  return object({
    serialId: string().required().label(t('commons:serialId')),
    batchId: isBatchRow(component) ? batchId.required() : batchId.defined(),
    assetId: string().defined(),
  });
}

/** The staged values, or else the stored ones. */
function getValues({ exchangeData, serialId, staged }: ExchangeComponent) {
  const line = selectConfirmations(store.getState()).find(
    ({ ProductConfirmationId }) => ProductConfirmationId === exchangeData?.ProductConfirmationId,
  );
  const former = staged?.component
    ? staged.component.replacement
    : exchangeData?.PreviousAssetId
      ? {
          AssetId: exchangeData.PreviousAssetId,
          ProductId: exchangeData.PreviousProductId,
          SerialNumber: exchangeData.PreviousSerialId,
        }
      : undefined;
  return {
    serialId,
    batchId: staged?.batchId ?? line?.BatchId ?? '',
    assetId: former?.AssetId ?? '',
    former,
  };
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  /** Leaves room to scroll the last asset above the footer. */
  cards: { gap: 10, padding: 10, paddingBottom: 80 },
});
