import { getItem, setItem } from '~/device/storage';
import { LogManager } from '~/platform';
import { i18n } from './instance';
import { getLanguage } from './language';

/** Texts of one language and namespace, by their dotted paths. "screensOrders" means the screen `Orders`. */
interface TranslationOverride {
  Language: string;
  Namespace: string;
  Resources: Record<string, string>;
}

/**
 * Lays the back end's own texts over the catalogue: those that the given call fetches for a language or, when it
 * answers nothing, those of the last time. Never fails.
 */
export async function getLocaleOverrides(fetchTexts?: (language: string) => Promise<unknown>): Promise<void> {
  try {
    const fetched = await fetchTexts?.(getLanguage());
    const overrides = fetched ?? JSON.parse((await getItem('resources')) ?? '[]');
    if (!Array.isArray(overrides)) return;
    overrides.forEach(applyOverride);
    if (fetched) await setItem('resources', JSON.stringify(fetched));
  } catch (failure) {
    LogManager.error(`getLocaleOverrides error >> ${failure}`).catch(() => undefined);
  }
}

function applyOverride({ Language, Namespace, Resources }: Partial<TranslationOverride>) {
  if (!Language || !Namespace) return;
  const [, screen] = Namespace.split('screens');
  const language = Language.toUpperCase();
  const namespace = screen === undefined ? Namespace : 'screens';
  const texts = Object.entries(Resources ?? {})
    .map(([path, text]) => [screen ? `${screen}.${path}` : path, text] as const)
    // Nothing but a text counts, and none takes the place of a whole group of texts.
    .filter(
      ([path, text]) =>
        typeof text === 'string' && typeof i18n.getResource(language, namespace, path) !== 'object',
    );
  if (texts.length) i18n.addResources(language, namespace, Object.fromEntries(texts));
}
