import { setStringAsync } from 'expo-clipboard';
import Constants from 'expo-constants';
import { CryptoDigestAlgorithm, digestStringAsync, randomUUID } from 'expo-crypto';
import { getLocales } from 'expo-localization';

const extra = Constants.expoConfig?.extra;

export const appVersion: string = Constants.expoConfig?.version ?? '';
export const suggestedApiBase: string = extra?.suggestedApiBase ?? '';

/** False in a build without a maps key: screens then offer links to the maps app. */
export const mapsAvailable: boolean = extra?.maps === true;

/** The languages the phone prefers, best first, such as "az" and "ru". */
export const locales = (): string[] => getLocales().map((locale) => locale.languageCode ?? '');

export { randomUUID };
export const sha256 = (text: string): Promise<string> => digestStringAsync(CryptoDigestAlgorithm.SHA256, text);
export const copyText = async (text: string) => void (await setStringAsync(text));
