import { downloadPdf } from '@/core/files';
import { COMPANY_FILES } from '@/core/scope';
import { sameCompany } from '@/core/stored';
import { within } from '@/core/timeLimit';
import { canShare, deleteFile, readText, shareFile, storedFile, storeFile } from '@/platform/files';
import { qaimePath } from './calls';

// The waybills travel with the goods. They lie on the phone, so that the courier can show them where there is no network.

const nameOf = (id: string) => `${COMPANY_FILES}${encodeURIComponent(id)}.pdf`;

async function download(id: string): Promise<string> {
  const check = sameCompany();
  const uri = await downloadPdf(qaimePath(id), `${COMPANY_FILES}${id}-${Date.now()}.pdf`);
  // A Wi-Fi that wants to be signed in to answers with a page of its own.
  if (!(await readText(uri)).startsWith('%PDF')) {
    await deleteFile(uri);
    throw new Error('no waybill came');
  }
  try {
    check();
  } catch (e) {
    await deleteFile(uri);
    throw e;
  }
  return storeFile(uri, nameOf(id));
}

export const hasQaime = (id: string): boolean => storedFile(nameOf(id)) !== null;

const PATIENCE = 10_000;

/** The newest waybill; the one on the phone when no newer one comes in time. */
export async function loadQaime(id: string): Promise<string> {
  const fresh = download(id);
  if (!hasQaime(id)) return fresh;
  return (await within(PATIENCE, fresh).catch(() => null)) ?? storedFile(nameOf(id)) ?? fresh;
}

export async function shareQaime(id: string) {
  const uri = await loadQaime(id);
  if (await canShare()) await shareFile(uri, 'application/pdf');
}

let running = false;
let failed: readonly string[] = [];

/** Fetches what is not on the phone yet. The first failure ends it, and that one is tried last the next time. */
export async function prefetchQaime(ids: readonly string[]) {
  if (running) return;
  running = true;
  const missing = ids.filter((id) => !hasQaime(id));
  const order = [...missing.filter((id) => !failed.includes(id)), ...missing.filter((id) => failed.includes(id))];
  try {
    for (const id of order) {
      await download(id).catch((e) => {
        failed = [...failed.filter((one) => one !== id), id];
        throw e;
      });
    }
  } catch {
    // The next load of the route goes on.
  } finally {
    running = false;
  }
}
