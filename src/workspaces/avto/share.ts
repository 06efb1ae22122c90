import { type Cell, csvText } from '@/core/csv';
import { fileName } from '@/core/files';
import { canShare, shareFile, writeCache } from '@/platform/files';

/** Writes a text into a file of this name and hands it over. */
export async function shareText(name: string, text: string, mimeType: string) {
  const uri = await writeCache(fileName(name), text);
  if (await canShare()) await shareFile(uri, mimeType);
}

/** The same for a table, whose first row names the columns. Its cells all stand in quotation marks. */
export const shareCsv = (name: string, rows: readonly (readonly Cell[])[]) =>
  shareText(name, csvText(rows, { quoteAll: true }), 'text/csv');
