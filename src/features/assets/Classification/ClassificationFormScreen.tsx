/*
 * Shows an asset's attributes in a form with a card for each group, and saves the edited ones as
 * updates by group. The groups are read from the store once and then serve three times: for the
 * default values, for the cards, and for the comparison when saving. Fields are found by position,
 * not by id: the places of group and attribute are in a field's name, and submit uses the same
 * places to find its value. So none of these steps may sort or filter the groups on its own.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useForm, useSaving } from '~/components/form';
import { store } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { AttributeInput } from './AttributeInput';
import { selectClassification, toAttributeValueList } from './attributeValues';

/** The form for the attributes that classify an asset, in their groups. */
export function ClassificationFormScreen() {
  const { assetId, isAssetBrowser = false, isLocked = false } = useRouteParams(ERoute.CLASSIFICATION_FORM);
  const { goBack } = useNavigation();
  // A sync must not change what the form began with.
  const [groups] = useState(() => selectClassification(store.getState(), assetId));
  // The values are in lists, since a point in an id would nest the fields of the form.
  const { control, formState, handleSubmit } = useForm({
    defaultValues: {
      groups: groups.map(({ attributes }) => ({
        values: attributes.map(({ attribute, values }) => ({
          value: attribute.IsMultiValue ? values : (values[0] ?? ''),
        })),
      })),
    },
  });
  const save = useSaving(formState.isDirty);
  const submit = handleSubmit(form => {
    // Groups without a change stay in this list with empty UpdatedFields, because the case without
    // any change needs them below.
    const updates = groups.map(({ id, attributes }, place) => ({
      groupId: id,
      UpdatedFields: attributes.flatMap(({ attribute, values }, index) => {
        // Brings the input's value into the shape of `values`, or the two could not be compared:
        // "Steel" becomes ["Steel"], and an emptied input becomes an empty list.
        const Value = toAttributeValueList(form.groups[place]?.values[index]?.value, attribute);
        // For a single value, `values` holds at most the first stored one. With "Rubber" and
        // "Steel" stored, an untouched input gives ["Rubber"] on both sides, so nothing is written
        // and "Steel" survives. The order counts too: the same values in another order are a
        // change.
        const isChanged = JSON.stringify(Value) !== JSON.stringify(values);
        // The whole list is passed on, not the difference. An emptied input is a change as well,
        // with an empty list as its value.
        return isChanged ? [{ Key: attribute.AssetAttributeId, Value }] : [];
      }),
    }));
    const changed = updates.filter(({ UpdatedFields }) => UpdatedFields.length);
    // Saving without a change confirms all groups: an order may demand that.
    const stored = changed.length ? changed : updates;
    return save(store.dispatch.assetUpdate.createClassification({ assetId, isAssetBrowser, groups: stored }));
  });
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.cards}>
        {groups.map(({ id, title, attributes }, place) => (
          <Card key={id} type="collapsible" collapsed={false} dir="column" title={title}>
            <View style={styles.fields}>
              {attributes.map(({ attribute }, index) => (
                <AttributeInput
                  key={attribute.AssetAttributeId}
                  control={control}
                  name={`groups.${place}.values.${index}.value`}
                  attribute={attribute}
                  disabled={isLocked || !attribute.IsEditable}
                />
              ))}
            </View>
          </Card>
        ))}
      </KeyboardAwareScrollView>
      <ActionFooter
        loading={formState.isSubmitting}
        onCancel={goBack}
        onSubmit={isLocked ? undefined : submit}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 8, padding: 10 },
  fields: { gap: 20, paddingVertical: 8 },
});
