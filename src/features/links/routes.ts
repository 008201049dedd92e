import { detailsCards } from '../orders/rules/places';
import { countLinks, LinksCard } from './LinksCard';
import { LinksScreen } from './LinksScreen';

/** The screens of this feature, by their routes. */
export const linkScreens = { LINKS: LinksScreen };

detailsCards.register({ LinksCard: { isShown: state => countLinks(state) > 0, Card: LinksCard } });
