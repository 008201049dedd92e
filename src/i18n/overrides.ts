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
    const language = getLanguage();
    const fetched = await fetchTexts?.(language);
    const overrides = fetched ?? (await readKept());
    if (!Array.isArray(overrides)) return;
    overrides.forEach(applyOverride);
    if (fetched) await keep(overrides, language);
  } catch (failure) {
    LogManager.error(`getLocaleOverrides error >> ${failure}`).catch(() => undefined);
  }
}

const readKept = async (): Promise<Partial<TranslationOverride>[]> =>
  JSON.parse((await getItem('resources')) ?? '[]');

/** Replaces the kept texts of these languages. The others may be those of another user of the device. */
async function keep(fetched: Partial<TranslationOverride>[], language: string) {
  const replaced = [language, ...fetched.map(({ Language }) => Language)].map(code => code?.toUpperCase());
  const kept = await readKept().catch(() => []);
  const others = kept.filter(({ Language }) => !replaced.includes(Language?.toUpperCase()));
  await setItem('resources', JSON.stringify([...others, ...fetched]));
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
