/*
 * Shows the form for one unit, which the route names by its id. The form is filled once from the
 * store, and its values are shared by the serial fields and the choice of the replaced asset,
 * which both bind to the same control. Saving validates, stages the values in the store and only
 * then goes back to the product form; deleting takes the unit out through the same store model. A
 * lock leaves the values visible but offers neither saving nor deleting.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { schemaBuilder, useForm, useUnsavedInput } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { getGlobalT, useTranslation } from '~/i18n';
import { deserializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { ProductSectionCard } from '../components/ProductSectionCard';
import { getOwnFieldRules, type OwnField, useOwnFields } from '../components/useOwnFields';
import { selectComponent, selectConfirmations } from '../models/orderParts';
import { type Confirmation, isLineLocked } from '../rules/ledger';
import { isBatchRow } from '../rules/rows';
import { type ExchangeComponent, isExchangeLocked, isTaken } from '../rules/units';
import { ReplacedAsset } from './ReplacedAsset';
import { SerialFields } from './SerialFields';
import { useCandidates } from './useCandidates';

const { object, string } = schemaBuilder;

/** One unit that is built in: its serial number, and the asset that it replaces. */
export function ComponentExchangeScreen() {
  const { componentId } = useRouteParams(ERoute.COMPONENT_EXCHANGE);
  const component = useSelector((state: RootState) => selectComponent(state, componentId));
  // The form is a component of its own so that it mounts only once there is a unit to take its
  // first values from.
  return component ? <ComponentExchange component={component} /> : null;
}

function ComponentExchange({ component }: { component: ExchangeComponent }) {
  const { componentId, exchangeData, Planned } = component;
  // The list of units passes its own lock along in the route; without that parameter the form can
  // be edited.
  const { isLocked: isShownOnly = false } = useRouteParams(ERoute.COMPONENT_EXCHANGE);
  const { t } = useTranslation();
  const navigation = useNavigation();
  const assets = useCandidates(component.Product);
  const fields = useOwnFields();
  const hasBatches = isBatchRow(component);
  // Read once and not subscribed to, so a later change of the confirmations doesn't alter the line
  // under an open form.
  const [line] = useState(() =>
    selectConfirmations(store.getState()).find(
      ({ ProductConfirmationId }) => ProductConfirmationId === exchangeData?.ProductConfirmationId,
    ),
  );
  // Kept for the life of the form: besides filling it, these values tell `save` which asset was
  // replaced before and `SerialFields` which batch belongs to the first serial number.
  const [defaultValues] = useState(() => getValues(component, line));
  const { control, formState, handleSubmit, setValue, updateSchema } = useForm({ defaultValues });
  useEffect(() => updateSchema(getSchema(hasBatches, fields)), [updateSchema, hasBatches, fields]);
  const close = useUnsavedInput(formState.isDirty);
  const { componentExchange } = store.dispatch;
  // Any one of the three is enough: the lock from the route, that of the exchange record or that
  // of its confirmation line.
  const isLocked = isShownOnly || isExchangeLocked(exchangeData) || isLineLocked(line);

  const save = handleSubmit(async ({ serialId, batchId, extensions, assetId }) => {
    const { former } = defaultValues;
    // An unchanged choice keeps the former record, since that asset may not be among the
    // candidates or these may still be loading. If A-17 was stored and the list lacks it, a lookup
    // would drop the replacement. The empty id stands for the main choice and ends up as no
    // replacement.
    const replacement = assetId === former?.AssetId ? former : findAsset(assetId);
    await componentExchange.stageComponent({ componentId, serialId, batchId, extensions, replacement });
    close(() => navigation.navigate(ERoute.PRODUCTS_FORM));
  });
  // Declared below `save`, which is fine because `save` calls it only on submitting, when the
  // whole component body has run.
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
            (!Planned || isTaken(component)) &&
            !isLocked && <Button type="text" color="red500" label={t('commons:delete')} onPress={remove} />
          }
        >
          <SerialFields
            control={control}
            component={component}
            fields={fields}
            isLocked={isLocked}
            formerBatch={defaultValues.batchId}
            onBatchFound={batchId =>
              setValue('batchId', batchId, { shouldDirty: true, shouldValidate: formState.isSubmitted })
            }
          />
        </ProductSectionCard>
        <ReplacedAsset control={control} component={component} assets={assets} isLocked={isLocked} />
      </KeyboardAwareScrollView>
      <ActionFooter
        onCancel={navigation.goBack}
        onSubmit={isLocked ? undefined : save}
        loading={formState.isSubmitting}
      />
    </View>
  );
}

/**
 * Without batches an empty batch passes, as the value only has to be defined; with them the user
 * can't save until one is set. The asset may be empty in both cases, because that is the value of
 * the main choice.
 */
function getSchema(hasBatches: boolean, fields: OwnField[]) {
  const t = getGlobalT();
  const batchId = string().label(t('screens:ProductsBatchList.batch'));
  return object({
    serialId: string().required().label(t('commons:serialId')),
    batchId: hasBatches ? batchId.required() : batchId.defined(),
    extensions: getOwnFieldRules(fields),
    assetId: string().defined(),
  });
}

/** The staged values, or else the stored ones. */
function getValues({ exchangeData, serialId, staged }: ExchangeComponent, line?: Confirmation) {
  // Once a component is staged, only its own replacement counts, even if it has none. Were A-17
  // stored and the main choice staged over it, falling back to the stored asset would undo what
  // the user chose.
  const former = staged?.component
    ? staged.component.replacement
    : exchangeData?.PreviousAssetId
      ? {
          AssetId: exchangeData.PreviousAssetId,
          ProductId: exchangeData.PreviousProductId,
          SerialNumber: exchangeData.PreviousSerialId,
        }
      : undefined;
  // Only a missing staged value falls through to the stored one: an empty batch that was staged
  // stays empty.
  return {
    serialId,
    batchId: staged?.batchId ?? line?.BatchId ?? '',
    extensions: staged?.extensions ?? deserializeExtensionFields(line),
    assetId: former?.AssetId ?? '',
    former,
  };
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 10, padding: 10 },
});
