import i18next from 'i18next';
import { initReactI18next } from 'react-i18next';
import { locales } from '@/platform/device';
import { getItem, setItem } from '@/platform/secureStore';
import az from './az';
import { PluralRules } from './plurals';

export const LANGS = ['az', 'ru', 'en'] as const;
export type Lang = (typeof LANGS)[number];

const KEY = 'tarquen_lang';
const isLang = (code: string | null | undefined): code is Lang => LANGS.includes(code as Lang);

// The phone's script engine may lack them, and i18next asks the engine.
if (!Intl.PluralRules) Object.assign(Intl, { PluralRules });

/** The app's one translation instance. */
export const i18n = i18next.createInstance();

// Azerbaijani is the fallback of the other two, so it is always there; they are read when they are chosen.
const others = { ru: () => import('./ru'), en: () => import('./en') };

async function load(lang: Lang) {
  if (lang === 'az' || i18n.hasResourceBundle(lang, 'translation')) return;
  i18n.store.data[lang] = { translation: (await others[lang]()).default }; // addResourceBundle would read all sections
}

/** The text of a key that is put together at run time. A key written out goes through `t`, which knows them all. */
export const textOf = i18n.t as unknown as (key: string, options?: Record<string, unknown>) => string;

/** Starts in the language last chosen, else in the phone's, else in Azerbaijani. */
export async function initI18n() {
  const stored = await getItem(KEY).catch(() => null);
  const preferred = locales()[0]?.toLowerCase();
  const lang = isLang(stored) ? stored : isLang(preferred) ? preferred : 'az';
  await i18n.use(initReactI18next).init({
    resources: { az: { translation: az } },
    lng: 'az',
    fallbackLng: 'az',
    interpolation: { escapeValue: false },
    returnNull: false,
    initAsync: false,
  });
  await load(lang);
  await i18n.changeLanguage(lang);
}

let lastChange: Promise<unknown> = Promise.resolve();

/** Keeps the choice and switches to it. Of quick presses the last one counts: each waits for the one before. */
export function setLanguage(lang: Lang): Promise<void> {
  const change = lastChange.then(async () => {
    await load(lang);
    await setItem(KEY, lang);
    await i18n.changeLanguage(lang);
  });
  lastChange = change.catch(() => {});
  return change;
}
