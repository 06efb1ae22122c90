import { codeText } from '@/i18n/codeText';

export const methodLabel = (method: string) => codeText('portal.method_', method);
