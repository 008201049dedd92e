/*
 * Shows the text area for a comment and, where the settings allow it, a picker with predefined
 * texts above it. The templates come from a query, are narrowed to the ids that the settings list,
 * and are translated. Typing and picking both report the whole new text through `onChange`, so the
 * parent owns the value.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { FormInputs } from '~/components/form';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { createQueryHook } from '~/hooks/createQueryHook';
import { useTranslation } from '~/i18n';
import { selectSettings } from '~/models/settings/workOrderSettings';
import type { RecordOf } from '~/schema';

const { Picker, TextArea } = FormInputs;

const useTemplates = createQueryHook({
  query: async () => ({ businessObject: 'TemplateTexts' }),
  transformResponse: (templates: Map<string, RecordOf<'TemplateTexts'>>) => [...templates.values()],
});

interface TimeCommentFieldProps {
  /** The order whose settings contain the offered texts. By default this is the selected order. */
  orderId?: string;
  value?: string;
  onChange?: (text: string) => void;
  disabled: boolean;
}

/** A comment. The user can insert predefined texts. */
export function TimeCommentField({ orderId, value = '', onChange, disabled }: TimeCommentFieldProps) {
  const { t } = useTranslation('screens:TimeCapture');
  const settings = useSelector((state: RootState) => selectSettings(state, 'TemplateText', orderId));
  // Nothing is queried unless the settings make the picker visible.
  const { data, isFetching } = useTemplates(undefined, { skip: !settings?.IsVisible });
  // The texts keep the order of the templates, not that of the ids in the settings. Without
  // settings nothing passes the filter.
  const offered = data
    .filter(({ TemplateTextId = '' }) => settings?.TemplateTextIds?.includes(TemplateTextId))
    .map(({ TemplateTextId = '', TemplateTexts }) => ({
      key: TemplateTextId,
      value: getTranslationByDescription(TemplateTexts, 'Text'),
      title: getTranslationByDescription(TemplateTexts, 'Title'),
    }));
  // While the texts are read, their field is already there. Otherwise it would push the comment down.
  const hasOffer = isFetching ? settings?.TemplateTextIds?.length : offered.length;
  // A picked text goes after the trimmed comment with one space: "Done " and "Sealed" give "Done
  // Sealed". If the comment is empty, the outer `trim` removes that space.
  return (
    <View style={styles.fields}>
      <Text type="body2">{t('comment')}</Text>
      {settings?.IsVisible && !!hasOffer && (
        <Picker
          label={t('predefinedText')}
          placeholder={t('selectPredefinedText')}
          values={offered}
          disabled={disabled}
          onChange={text => onChange?.(`${value.trim()} ${text}`.trim())}
        />
      )}
      <TextArea label={t('text')} value={value} onChangeText={onChange} disabled={disabled} showCount />
    </View>
  );
}

const styles = StyleSheet.create({ fields: { gap: 20 } });
