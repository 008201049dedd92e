import { getItem, setItem } from '~/device/storage';
import { LogManager } from '~/platform';
import { i18n } from './instance';
import { getLanguage } from './language';

/** Texts of one language and namespace, by path. The namespace "screensOrders" means the screen `Orders`. */
interface TranslationOverride {
  Language: string;
  Namespace: string;
  Resources: Record<string, string>;
}

/**
 * Replaces texts of the catalogue by the back end's own. `fetchTexts` downloads them for a language. If it answers
 * undefined, the last downloaded ones are used. Never fails.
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
    // Ignores values that aren't texts, and texts that would replace a whole group.
    .filter(
      ([path, text]) =>
        typeof text === 'string' && typeof i18n.getResource(language, namespace, path) !== 'object',
    );
  if (texts.length) i18n.addResources(language, namespace, Object.fromEntries(texts));
}
