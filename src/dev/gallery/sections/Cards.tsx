/*
 * Shows cards and rows of the kit and of the app: plain, focused, navigating, collapsible and
 * loading. The two libraries share the names Card and Text, and Item comes from two of the app's
 * modules, hence the renamed imports. The page keeps no state of its own, so the focus on a card
 * or row is fixed by its props, and presses lead nowhere.
 */
import { Card as AppCard, Text as AppText, Item, Tag } from '~/components';
import { cardHeading, Header, Item as MetaItem } from '~/components/cards/MetaCard';
import { FramedList, FramedRow } from '~/components/FramedList';
import { CardSkeleton } from '~/components/Skeleton';
import { Card, Text } from '~/kit';
import { Example } from '../Example';

/**
 * Gives rows and cards a handler, so that they are shown as something to press.
 */
const press = () => undefined;
/**
 * Used as a card's title, as the content of a row and in the framed list, to show how each deals
 * with a text too long for one line.
 */
const long = 'Wiederkehrende Sicherheitsüberprüfung der Druckerhöhungsanlage';

/**
 * Of the collapsible cards, the first leaves "collapsed" out and starts folded, while the second
 * passes false to start open. The framed list doesn't scroll, as it is part of a longer page. Its
 * focus goes by position: index 1 is "Vacuum pump", so putting a row before it moves the focus to
 * another title.
 */
export default () => (
  <>
    <Example of="Kit: sections, focused, without lines">
      <Card>
        <Text>Leaking pump</Text>
        <Text typography="body2">Heidelberg, Building 7</Text>
      </Card>
      <Card focused>
        <Text>Leaking pump</Text>
      </Card>
      <Card showSeparator={false}>
        <Text>Leaking pump</Text>
        <Text typography="body2">Heidelberg, Building 7</Text>
      </Card>
    </Example>
    <Example of="App: titled values">
      <AppCard dir="column">
        <Header {...cardHeading} title="Address" icon="map-marker" button="Route" onClickButton={press} />
        <MetaItem title="Street" value="Donaudampfschifffahrtsstraße 112" />
        <MetaItem title="City" value="Heidelberg" />
      </AppCard>
    </Example>
    <Example of="App: static, navigation, focused, required">
      <AppCard title="Description" icon="text" subtitle="2 of 3" dir="column">
        <AppText type="body2">The pump in the cellar loses about a litre an hour.</AppText>
      </AppCard>
      <AppCard type="navigation" title={long} icon="clipboard-text-outline" onPress={press} />
      <AppCard type="navigation" title="Spare parts" icon="cog" iconColor="main" onPress={press} focused />
      <AppCard
        type="navigation"
        title="Comments"
        icon="comment"
        iconColor="red500"
        onPress={press}
        required
      />
      <AppCard type="navigation" title="Disabled" icon="lock" onPress={press} disabled />
    </Example>
    <Example of="App: collapsible">
      <AppCard type="collapsible" title="Folded" Right={<AppText type="body2">4</AppText>}>
        <AppText>Hidden at first</AppText>
      </AppCard>
      <AppCard type="collapsible" title="Open" Right={null} collapsed={false} dir="column">
        <Item icon="account">Static row</Item>
        <Item type="navigation" icon="account" onPress={press}>
          {long}
        </Item>
        <Item
          type="navigation"
          onPress={press}
          focused
          left={<Tag type="contained" background="green50" color="green700" label="Done" />}
          right={<AppText type="body2">12:30</AppText>}
        >
          Shown beside the list
        </Item>
      </AppCard>
    </Example>
    <Example of="App: rows that open something, the second one beside the list">
      <FramedList
        data={['Leak finder', 'Vacuum pump', long]}
        scrollEnabled={false}
        renderItem={({ item, index }) => (
          <FramedRow title={item} subtitle="Heidelberg, 69115" focused={index === 1} onPress={press} />
        )}
      />
    </Example>
    <Example of="While loading">
      <CardSkeleton />
    </Example>
  </>
);
