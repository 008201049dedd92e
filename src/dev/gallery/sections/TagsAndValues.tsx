/*
 * Shows tags, chips, marks, titled values, long texts and progress bars, those of the kit next to
 * those of the app. All props are fixed and there is no state, so nothing here changes when
 * pressed. Card and Tag exist in both libraries, so the app's are imported under other names.
 */
import { Card as AppCard, Tag as AppTag, ProgressBar } from '~/components';
import { FieldRow } from '~/components/FieldRow';
import { Card, Chip, Description, Focus, MetaContent, MetaItem, NotificationBadge, Tag, View } from '~/kit';
import { Example } from '../Example';

/**
 * The chips are rendered from fixed children, so clearing one leaves it where it is.
 */
const press = () => undefined;
/**
 * Contains <, > and & as ordinary characters. It goes into a Description without the html prop,
 * which has to show them as they stand instead of reading them as markup.
 */
const text =
  'Die Pumpe im Keller verliert Wasser. Druck p < 3 bar, Temperatur > 60 °C. Der Hausmeister hat den Schlüssel & ist ab 8 Uhr erreichbar. Bitte vor der Anfahrt anrufen und die Sicherheitsunterweisung nicht vergessen.';

/**
 * The markup in the html Description includes a picture that can't be loaded, with an onerror
 * handler that would change the title of the page: if the title turns to "unsafe", the handler has
 * run. Its last paragraph repeats one sentence four times to get a long text. In the progress bars
 * the subtext is written by hand and not worked out from current and total, so "5 / 8" has to be
 * changed together with them.
 */
export default () => (
  <>
    <Example of="Kit: tags and chips">
      <Tag.Group>
        <Tag>Plain</Tag>
        <Tag color="success">Finished</Tag>
        <Tag color="white" background="error">
          Overdue
        </Tag>
        <Chip>Chip</Chip>
        <Chip onClear={press}>Clearable</Chip>
        <Chip onClear={press} disabled>
          Disabled
        </Chip>
      </Tag.Group>
    </Example>
    <Example of="App: tags" inRow>
      <AppTag type="contained" background="green50" color="green700" icon="check" label="Planned" />
      <AppTag type="contained" background="#3E5870" color="#FFFFFF" label="In progress" />
      <AppTag type="outlined" background="main" label="Batch" />
    </Example>
    <Example of="Marks" inRow>
      <View style={{ width: 48, height: 48, backgroundColor: 'white' }}>
        <NotificationBadge count={3} />
      </View>
      <View style={{ width: 48, height: 48, backgroundColor: 'white' }}>
        <NotificationBadge count={11} />
      </View>
      <View style={{ width: 48, height: 48, backgroundColor: 'white' }}>
        <Focus isVisible />
      </View>
    </Example>
    <Example of="Titled values">
      <Card>
        <MetaItem icon="account" title="Petra Wassermann" description="Facility manager" />
        <MetaContent title="Seriennummer">HZ-2024-0001183</MetaContent>
        <MetaContent title="Instandhaltungsplan">
          Jährliche Wartung mit Ölwechsel und Dichtungstausch
        </MetaContent>
      </Card>
    </Example>
    <Example of="App: labelled values">
      <AppCard dir="column">
        <FieldRow field="Street:" value="Donaudampfschifffahrtsstraße 112" />
        <FieldRow field="Tags:" value={['Water', 'Pressure', 'Certified until 2028']} />
      </AppCard>
    </Example>
    <Example of="Long texts: plain, and markup">
      <Card>
        <Description>{text}</Description>
        <Description html>
          {`<p><b>Achtung:</b> Zugang nur über den <a href="https://example.com">Hof</a>.</p><ul><li>Schlüssel beim Hausmeister</li><li>Leiter mitbringen</li></ul><img src=x onerror="document.title='unsafe'"><p>${'Danach die Anlage wieder in Betrieb nehmen. '.repeat(4)}</p>`}
        </Description>
      </Card>
    </Example>
    <Example of="Progress">
      <ProgressBar current={0} total={8} label="Measuring points" subtext="0 / 8" />
      <ProgressBar current={5} total={8} label="Measuring points" subtext="5 / 8" />
      <ProgressBar current={8} total={8} color="secondaryMain" />
    </Example>
  </>
);
