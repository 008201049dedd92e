import check from './check-filled.svg';
import cloud from './cloud.svg';
import flatArrowLeft from './flat-arrow-left.svg';
import flatArrowRight from './flat-arrow-right.svg';
import logo from './logo.svg';
import machine from './machine.svg';
import noteIllustration from './note-illustration.svg';
import person from './person.svg';
import pin from './pin.svg';
import ribbon from './ribbon.svg';
import search from './search.svg';
import warningIllustration from './warning-illustration.svg';

/** The app's pictures, each a source for `Image`. */
export const images = {
  logo: { uri: logo },
  pin: { uri: pin },
  machine: { uri: machine },
  ribbon: { uri: ribbon },
  flatArrowLeft: { uri: flatArrowLeft },
  flatArrowRight: { uri: flatArrowRight },
  check: { uri: check },
  cloud: { uri: cloud },
  search: { uri: search },
  person: { uri: person },
  noteIllustration: { uri: noteIllustration },
  warningIllustration: { uri: warningIllustration },
};
