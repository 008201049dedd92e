/*
 * Shows the parts used to find an asset: rows, a breadcrumb, a picker with suggestions and a map.
 * Each example keeps its own state in the component, and a choice made in it is passed back as a
 * prop. The row below the breadcrumb is tied to it by the shared history: pressing the row adds a
 * step, which the breadcrumb then shows.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { FormInputs } from '~/components/form';
import { UserRow } from '~/components/UserRow';
import { MapView } from '~/device/map/MapView';
import { Asset, History, useHistory } from '~/kit';
import { Example } from '../Example';

const { SuggestionPicker } = FormInputs;

const press = () => undefined;
/**
 * Spread into each of the rows, so they differ only in the props added there.
 */
const pump = { label: 'Circulation pump 3', sublabel: 'TH-PUMP-3', assetType: 'Asset' };
/**
 * Ordered from the outside in. The length of the path is the index of the next step: with two
 * steps taken, the row adds "PUMP-3". When the list runs out the fallback is added.
 */
const parts = ['BUILDING-1', 'CELLAR', 'PUMP-3', 'MOTOR', 'FAN'];
/**
 * The picker stores the Email, so it must be unique, and shows the first and last name.
 */
const people = [
  { Email: 'petra.wassermann@example.com', FirstName: 'Petra', LastName: 'Wassermann' },
  { Email: 'jonas.berg@example.com', FirstName: 'Jonas', LastName: 'Berg' },
];
/**
 * The map is centred midway between the two: (54.329 + 54.339) / 2 = 54.334 and (10.185 + 10.153)
 * / 2 = 10.169. They lie 0.032 degrees apart at most, within its span of 0.04. When a place moves,
 * the centre has to move with it.
 */
const places = [
  { id: 'hall', label: 'Pump hall', latitude: 54.329, longitude: 10.185 },
  { id: 'hotel', label: 'Hotel', latitude: 54.339, longitude: 10.153 },
];

export default function Assets() {
  const history = useHistory();
  const [isChosen, setChosen] = useState(true);
  const [person, setPerson] = useState(people[0]?.Email);
  // Holds the id of the pressed pin. It starts undefined, so both pins are red and none is
  // selected. The one pressed turns blue.
  const [place, setPlace] = useState<string>();
  return (
    <>
      <Example of="Rows">
        <Asset
          {...pump}
          parent={{ id: 'CELLAR', title: 'Boiler room' }}
          extensions={['Key 14, at the porter', 'Full service']}
          hasClassifications
          classificationsCompleted
          hasChecklists
          hasObjectCheck
          focused
          onPress={press}
          onOpenChildren={press}
        />
        <Asset {...pump} selected={isChosen} onSelect={() => setChosen(!isChosen)} />
      </Example>
      <Example of="Breadcrumb: press the row to go down">
        <History control={history} homeLabel="Home" />
        <Asset {...pump} onPress={() => history.addPath(parts[history.path.length] ?? '')} />
      </Example>
      <Example of="Suggestions">
        <View style={{ paddingTop: 8 }}>
          <SuggestionPicker
            label="Reporter"
            description="Somebody who can answer questions"
            type="combined"
            values={people}
            valueKey="Email"
            mappingKey={['FirstName', 'LastName']}
            value={person}
            onChangeText={setPerson}
            freeText={{ label: 'Somebody else', placeholder: 'Name' }}
            renderItem={({ item }) => <UserRow {...item} />}
          />
        </View>
      </Example>
      <Example of="Map">
        <View style={{ height: 240 }}>
          <MapView
            view={{ center: { latitude: 54.334, longitude: 10.169 }, span: 0.04 }}
            pins={places.map(pin => ({
              ...pin,
              isSelected: pin.id === place,
              color: pin.id === place ? '#0277BD' : '#D32F2F',
            }))}
            onPress={setPlace}
          />
        </View>
      </Example>
    </>
  );
}
