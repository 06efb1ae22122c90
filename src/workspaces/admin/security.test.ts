import { CODE, PASSWORD } from 'demo/people';
import { signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import { disableMfa, fetchMfaStatus, startMfaSetup, verifyMfa } from './security';

test('two-step login whose answer was lost is as the server has it; a wrong code changes nothing', async () => {
  await initI18n();
  const company = startCompany();
  await signInAs(company, 'cashier');
  const { secret } = await startMfaSetup();
  await expect(verifyMfa(secret, '000000')).rejects.toMatchObject({ code: 'wrong_code' });
  company.faults.next({ kind: 'drop', match: 'POST /auth/mfa/verify' });
  await expect(verifyMfa(secret, CODE)).resolves.toMatchObject({ mfa_enabled: true });
  company.faults.next({ kind: 'drop', match: 'POST /auth/mfa/disable' });
  await expect(disableMfa(PASSWORD, CODE)).resolves.toMatchObject({ mfa_enabled: false });
  expect(await fetchMfaStatus()).toMatchObject({ mfa_enabled: false });
});
