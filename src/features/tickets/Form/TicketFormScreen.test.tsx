import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { TicketFormScreen } from './TicketFormScreen';

const Stack = createStackNavigator();

test('a request can be saved if the office has nothing to choose from for its mandatory fields', async () => {
  const fields = ['Details.Title', 'Details.Status', 'Details.Priority', 'Damage.Location'];
  const app = await startApp({
    user: { Email: 'ada@example.com', MainOrganizationId: 'north' },
    records: {
      TicketType: [{ TicketTypeId: 'T1', Descriptions: [{ Language: 'EN', Text: 'Malfunction' }] }],
      TicketSettings: [
        {
          ...{ TicketSettingsId: 'new', Type: 'CREATE', IsCreation: true },
          ...{ Organizations: ['north'], TicketTypes: ['T1'] },
          Fields: fields.map(Key => ({ Key, IsVisible: true, IsEditable: true, IsMandatory: true })),
        },
      ],
    },
  });
  onTestFinished(() => app.stop());
  const { dispatch } = app.store;
  await Promise.all([dispatch.ticketTypes.getTicketTypes(), dispatch.ticketSettings.getTicketSettings()]);
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen
            name="TICKET"
            component={TicketFormScreen}
            initialParams={{ creationType: 'IsCreation' }}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  await userEvent.fill(page.getByRole('textbox', { name: 'Title' }), 'Pump leaks');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => app.reports).toEqual([{ kind: 'info', text: 'notifications:ticket.created' }]);
});
