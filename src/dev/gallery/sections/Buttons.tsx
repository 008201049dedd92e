/*
 * Shows the buttons of the kit and of the app in the same three types, then long labels, round and
 * split buttons, and switches. Both libraries export a Button, so the app's is renamed here. The
 * examples hold no state: a press does nothing, and the switches keep the value they are given.
 */
import { Button as AppButton, RoundButton, SplitButton, Switch } from '~/components';
import { Button } from '~/kit';
import { Example } from '../Example';

/**
 * The order here is the order on the page. The const assertion keeps the literal types, which the
 * type prop and the comparison with "contained" rely on. A type added here appears in both sets of
 * examples.
 */
const types = ['contained', 'outlined', 'text'] as const;
const press = () => undefined;

/**
 * The two loops use the same keys, which is fine since React compares keys only within one list.
 * The app's Edit button gets white only on the filled type. The others pass undefined, which
 * leaves the colour to the component. The long German label stands in buttons 160 wide to show
 * what happens when a word doesn't fit.
 */
export default () => (
  <>
    {types.map(type => (
      <Example key={type} of={`Kit, ${type}`} inRow>
        <Button type={type}>Save</Button>
        <Button type={type} icon="pencil">
          Edit
        </Button>
        <Button type={type} icon="chevron-left" reverse>
          Back
        </Button>
        <Button type={type} color="error">
          Delete
        </Button>
        <Button type={type} loading>
          Saving
        </Button>
        <Button type={type} disabled>
          Disabled
        </Button>
      </Example>
    ))}
    {types.map(type => (
      <Example key={type} of={`App, ${type}`} inRow>
        <AppButton type={type} label="Save" onPress={press} />
        <AppButton
          type={type}
          label="Edit"
          icon="pencil"
          color={type === 'contained' ? 'white' : undefined}
        />
        <AppButton
          type={type}
          label="Next"
          icon="chevron-right"
          iconAlignment="end"
          background="secondaryMain"
        />
        <AppButton type={type} label="Saving" loading />
        <AppButton type={type} label="Disabled" icon="pencil" disabled />
      </Example>
    ))}
    <Example of="A long word in little room">
      <Button type="contained" style={{ width: 160 }}>
        Sicherheitsunterweisung bestätigen
      </Button>
      <AppButton style={{ width: 160 }} label="Sicherheitsunterweisung bestätigen" />
    </Example>
    <Example of="Round, with a label, and with options" inRow>
      <RoundButton icon="camera" aria-label="Take a picture" />
      <RoundButton icon="map-marker" label="Show on map" color="secondaryMain" />
      <SplitButton
        options={[
          { label: 'Reject', icon: 'close', onPress: press },
          { label: 'An Kolleginnen und Kollegen übergeben', icon: 'account-switch', onPress: press },
        ]}
      />
    </Example>
    <Example of="Switch" inRow>
      <Switch value onChange={press} label="On" />
      <Switch value={false} onChange={press} label="Off" />
      <Switch value onChange={press} label="Disabled" disabled />
    </Example>
  </>
);
