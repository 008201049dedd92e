import type { TFunction } from 'i18next';
import { useMemo } from 'react';
import { useTranslation as useBinding } from 'react-i18next';
import type { EN } from './catalogues/en';
import { DEFAULT_LANGUAGE, i18n } from './instance';
import { getLanguage, isLanguageChosen } from './language';

type Catalogue = typeof EN;

type Paths<Texts> = {
  [Name in keyof Texts & string]: Texts[Name] extends string ? Name : `${Name}.${Paths<Texts[Name]>}`;
}[keyof Texts & string];

/** The key of a text, such as "screens:Ticket.comment.noData". Keys that are created from data need a cast. */
export type TextKey = {
  [Namespace in keyof Catalogue]: `${Namespace}:${Paths<Catalogue[Namespace]>}`;
}[keyof Catalogue];

type KeyBelow<Prefix extends string> = TextKey extends infer Key
  ? Key extends `${Prefix}${':' | '.'}${infer Rest}`
    ? Rest
    : never
  : never;

/**
 * Finds the text of a key and fills in its placeholders. `lng` uses another language for this call, `fallbackLng`
 * another language than English for missing texts.
 */
export type Translate<Prefix extends string = ''> = (
  key: TextKey | KeyBelow<Prefix>,
  values?: { lng?: string; fallbackLng?: string; [placeholder: string]: unknown },
) => string;

const translator =
  <Prefix extends string>(t: TFunction, prefix?: Prefix): Translate<Prefix> =>
  (key, { lng, fallbackLng, ...replace } = {}) => {
    const isFull = !prefix || key.includes(':');
    const fullKey = isFull ? key : `${prefix}${prefix.includes(':') ? '.' : ':'}${key}`;
    // The values are passed separately from the options. Otherwise a value named `count` would choose a plural form.
    return t(fullKey, { lng, fallbackLng, replace, nest: false });
  };

/**
 * The translate function for code outside of components. It keeps the language of this moment, so call this whenever
 * you need a text. With a prefix ("screens:Ticket") the keys can be relative to it.
 */
export const getGlobalT = <Prefix extends string = ''>(prefix?: Prefix) =>
  translator(isLanguageChosen() ? i18n.getFixedT(getLanguage()) : i18n.t, prefix);

const binding = { i18n, useSuspense: false, bindI18nStore: 'added' };

/** The translate function for components, which are rendered again when the language or the texts change. */
export function useTranslation<Prefix extends string = ''>(prefix?: Prefix) {
  const { t } = useBinding(undefined, binding);
  return { t: useMemo(() => translator(t, prefix), [t, prefix]) };
}

/** A group of texts in the current language. Missing texts are in English. */
export function getTexts<
  Namespace extends keyof Catalogue,
  Group extends keyof Catalogue[Namespace] & string,
>(namespace: Namespace, group: Group): Catalogue[Namespace][Group] {
  return {
    ...i18n.getResource(DEFAULT_LANGUAGE, namespace, group),
    ...i18n.getResource(getLanguage(), namespace, group),
  };
}
