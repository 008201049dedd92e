/*
 * Shows icons of the kit, icons of the app and the pictures of the images map. Both icon
 * components are called Icon, so the app's is imported under another name. The pictures are read
 * from the map itself, so one that is added there appears here, with its key as the accessible
 * label.
 */
import { images } from '~/assets/images';
import { Icon as AppIcon } from '~/components';
import { Icon, Image } from '~/kit';
import { Example } from '../Example';

/**
 * Pictures are fitted whole into a square of 96: one of 192 by 96 shows at 96 by 48.
 */
export default () => (
  <>
    <Example of="Kit" inRow>
      <Icon name="info-outline" />
      <Icon name="close-circle" color="error" size={32} />
      <Icon name="home" set="Ionicons" color="info" size={32} />
    </Example>
    <Example of="App; the last two are pictures" inRow>
      <AppIcon name="briefcase" />
      <AppIcon name="account" color="main" size={32} />
      <AppIcon name="home" from="Material" color="red500" size={32} />
      <AppIcon name="precision-manufacturing" color="secondaryMain" size={32} />
      <AppIcon name="workspace-premium" color="secondaryMain" size={32} />
    </Example>
    <Example of="Pictures" inRow>
      {Object.entries(images).map(([name, picture]) => (
        <Image
          key={name}
          source={picture}
          aria-label={name}
          resizeMode="contain"
          style={{ width: 96, height: 96 }}
        />
      ))}
    </Example>
  </>
);
