/*
 * Renders one component that reads texts in two ways, through `t` and through the kit's text
 * groups, and checks that a change of language and newly added texts both draw it again without a
 * reload.
 */
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { i18n, setLanguage, useTranslation } from '~/i18n';
import { useTranslations } from './config';

function Texts() {
  const { t } = useTranslation();
  const { showMore, showLess } = useTranslations().description;
  return <p>{[t('commons:save'), showMore, showLess].join(', ')}</p>;
}

test('what is on the screen follows the language and new texts at once', async () => {
  createRoot(document.body.appendChild(document.createElement('div'))).render(<Texts />);
  const text = page.getByRole('paragraph');
  await expect.element(text).toHaveTextContent('Save, Show more, Show less');

  setLanguage('DE');
  i18n.addResources('DE', 'commons', { save: 'Sichern' });
  // Only `showMore` is replaced, so "Weniger anzeigen" still has to come from the catalogue.
  i18n.addResources('DE', 'components', { 'Description.showMore': 'Mehr' });
  await expect.element(text).toHaveTextContent('Sichern, Mehr, Weniger anzeigen');

  // The added texts belong to "DE" alone, so the English ones must come back unchanged.
  setLanguage('EN');
  await expect.element(text).toHaveTextContent('Save, Show more, Show less');
});
