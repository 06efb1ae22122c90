import { signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { pickFile, shareDownload, shareExcel, uploadFile, XLSX } from './files';
import { useAuthStore } from './session';

let company: ReturnType<typeof startCompany>;
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
});

test('an export is shared as one file, whatever the document is called', async () => {
  await shareExcel('/products/export.xlsx', '../2026/15');
  expect(phone.shared).toEqual([{ uri: 'file:///cache/..-2026-15.xlsx', mimeType: XLSX }]);
});

test('neither an error answer nor the page of a Wi-Fi is ever shared', async () => {
  company.faults.next({ kind: 'status', status: 422 });
  await expect(shareDownload('/products/export.xlsx', 'a.xlsx')).rejects.toThrow();
  company.faults.next({ kind: 'html' });
  await expect(shareDownload('/products/export.xlsx', 'a.xlsx')).rejects.toThrow();
  await expect(shareDownload('//other.az/a.xlsx'.slice(2), 'a.xlsx')).rejects.toThrow('not a server path');
  expect([phone.shared, phone.files]).toEqual([[], {}]);
});

test('a download with a token that has run out renews it', async () => {
  company.sessions.expire();
  await shareExcel('/products/export.xlsx', 'a');
  expect(phone.shared).toHaveLength(1);
});

test('a picked file is sent with its name, its type and the further fields', async () => {
  phone.picked = { uri: 'file:///cache/mallar.xlsx', name: 'mallar.xlsx', mimeType: '' };
  const file = await pickFile();
  expect(file?.mimeType).toBe(XLSX);
  const send = jest.spyOn(globalThis, 'fetch').mockResolvedValue(Response.json({ created: 1 }));
  expect(await uploadFile('/products/import', file as NonNullable<typeof file>, 'file', { dry_run: 'true' })).toEqual({
    created: 1,
  });
  const { body, headers } = send.mock.calls[0][1] as { body: FormData; headers: Record<string, string> };
  expect([...body.keys()]).toEqual(['file', 'dry_run']);
  expect(body.get('file')).toMatchObject({ name: 'mallar.xlsx', type: XLSX });
  expect(headers).not.toHaveProperty('Content-Type'); // its boundary comes from the form
  expect(headers.Authorization).toBe(`Bearer ${useAuthStore.getState().accessToken}`);
});

test('a chosen file that the phone cannot read is no silent press', async () => {
  await initI18n();
  phone.pickFails = true;
  expect(await pickFile()).toBeNull();
  expect(phone.alerts.map(({ title }) => title)).toEqual(['Fayl oxunmadı. Onu əvvəlcə telefona endirin.']);
});
