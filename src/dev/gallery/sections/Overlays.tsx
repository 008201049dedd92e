/*
 * Shows banners, and buttons that open the overlays of the kit and of the app. There are two ways
 * to open one: toasts, alerts and modals are called on an imported object and need nothing
 * rendered here, while the sheet and the pop-over are rendered below and opened through a ref. The
 * app's Button, Text and Alert share their names with the kit's, so they are imported under other
 * names.
 */
import { useRef } from 'react';
import { Button as AppButton, Text as AppText } from '~/components';
import { Alert as AppAlert } from '~/components/overlays/Alert';
import { CustomPortal, type CustomPortalHandle } from '~/components/overlays/CustomPortal';
import { Modal } from '~/components/overlays/Modal';
import { report } from '~/core/report';
import { ActionSheet, Alert, Button, Notification, Text, Toast, Tooltip } from '~/kit';
import type { ActionSheetHandle } from '~/kit/display/ActionSheet';
import { Example } from '../Example';

/**
 * Used for a banner, the alert of the kit, the sheet, the tooltip, both modals and the pop-over,
 * so that each shows how it wraps a text of several lines.
 */
const long =
  'Bitte prüfen Sie die Kameraeinstellungen und Berechtigungen. Ohne Zugriff auf die Kamera können keine Bilder aufgenommen werden.';
/**
 * "as const" keeps the four names as literal types. As plain strings they could neither pick a
 * function of Toast nor serve as the type of a Notification.
 */
const toasts = ['success', 'info', 'warning', 'error'] as const;

export default function Overlays() {
  // Null until the sheet is mounted, which is why the button opens it with "?.": a press before
  // that does nothing.
  const sheet = useRef<ActionSheetHandle>(null);
  // The handle that opens the pop-over. It isn't the ref that renderHeader receives: that one goes
  // on the button, the element the pop-over belongs to.
  const portal = useRef<CustomPortalHandle>(null);
  // The kit's alert takes finished texts, one after the other. The app's takes one object, with
  // translation keys for title and subtitle, and the id 4711 as a parameter of the translated
  // text. A modal accepts either a plain string or an element as its children.
  return (
    <>
      <Example of="Banners">
        {toasts.map(type => (
          <Notification key={type} type={type} title="The meter was read yesterday." />
        ))}
        <Notification type="info" title={long} actionLabel="Einstellungen" onActionPress={() => undefined} />
      </Example>
      <Example of="Kit: toasts, alert, sheet, tooltip" inRow>
        {toasts.map(type => (
          <Button key={type} type="outlined" onPress={() => Toast[type]({ title: `A toast: ${type}` })}>
            {type}
          </Button>
        ))}
        <Button
          type="outlined"
          onPress={() =>
            Alert.show('Kamerazugriff', long, [
              { text: 'Abbrechen', type: 'text' },
              { text: 'Einstellungen', type: 'contained' },
            ])
          }
        >
          Alert
        </Button>
        <Button type="outlined" onPress={() => sheet.current?.show()}>
          Sheet
        </Button>
        <ActionSheet ref={sheet}>
          <Text typography="h6">A sheet</Text>
          <Text typography="body2">{long}</Text>
        </ActionSheet>
        <Tooltip icon="dots-vertical" size={24} aria-label="More">
          <Text typography="body2">{long}</Text>
        </Tooltip>
      </Example>
      <Example of="App: toasts, modal, alert, pop-over or sheet" inRow>
        <AppButton label="Saved" onPress={() => report('info', 'notifications:workOrder.added')} />
        <AppButton label="Failed" onPress={() => report('error', 'notifications:workOrder.error')} />
        <AppButton
          label="Text modal"
          onPress={() => Modal.show({ title: 'No connection', showClose: true, children: long })}
        />
        <AppButton
          label="Modal"
          onPress={() =>
            Modal.show({
              title: 'Zählerwechsel',
              description: 'Auftrag 4711',
              icon: 'gauge',
              showClose: true,
              children: <AppText>{long}</AppText>,
            })
          }
        />
        <AppButton
          label="Alert"
          onPress={() =>
            AppAlert.show({
              icon: 'briefcase',
              title: 'commons:activeOrderAlert.title',
              subtitle: { translation: 'commons:activeOrderAlert.subtitle', params: { id: 4711 } },
              actions: [{ label: 'Auftrag verwerfen' }],
              // The alert is here to be looked at, so accepting it discards no order.
              onAccept: () => undefined,
            })
          }
        />
        <CustomPortal
          ref={portal}
          renderHeader={ref => (
            <AppButton ref={ref} label="Beside this button" onPress={() => portal.current?.show()} />
          )}
        >
          <AppText style={{ padding: 10 }}>{long}</AppText>
        </CustomPortal>
      </Example>
    </>
  );
}
