import { createHash, randomUUID } from 'node:crypto';
import { phone } from './phone';

export const appVersion = '1.0.0';
export const suggestedApiBase = 'https://erp.company.example/api';
export const mapsAvailable = true;
export const locales = () => phone.languages;
export { randomUUID };
export const sha256 = async (text: string) => createHash('sha256').update(text).digest('hex');
export const copyText = async (_text: string) => {};
