import { detailOf, errorText } from '@/ui/errors';
import { avtoErr } from './errors';

const CODES = ['empty_file', 'file_empty', 'supplier_not_found', 'link_self', 'part_not_found'];

/** What a failure is called on the screens that handle files and links of parts. */
export const avtoPartsErr = (e: unknown): string =>
  CODES.includes(String(detailOf(e).code))
    ? errorText(e, { keys: (code) => [`mobile.avto2.err_${code}`] })
    : avtoErr(e);
