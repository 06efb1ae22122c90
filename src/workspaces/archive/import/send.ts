import { ApiError } from '@/core/api';
import { type PickedFile, pickFile, sendFile, XLSX } from '@/core/files';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { detailOf } from '@/ui/errors';
import { type ArchiveImportResult, type ImportIssue, importPath } from '../archive';

export const chooseFile = () => pickFile([XLSX, 'application/json', 'text/json']);

/** A dry run only tells what the import would do. */
export const sendImport = (file: PickedFile, dryRun: boolean, source: string) =>
  sendFile<ArchiveImportResult>(importPath(dryRun, source), file);

export type ImportRefusal = { message: string; issues: ImportIssue[]; count: number };

/** Why an import was refused. The server may list fewer issues than it counted. */
export function refusalOf(e: unknown): ImportRefusal {
  const { message, errors, error_count } = detailOf(e);
  const issues: ImportIssue[] = Array.isArray(errors) ? errors : [];
  return {
    message: (message as string) || (e instanceof ApiError ? e.message : textOf('mobile.arch3.import_failed')),
    issues,
    count: typeof error_count === 'number' ? error_count : issues.length,
  };
}

/** The text of a warning's code, which may name its field after a colon. */
export const warningText = (code: string) => codeText('mobile.arch3.warn.', code.replace(':', '__'), code);
