import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { enqueueJob, unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { tellJob } from '@/ui/toldJobs';
import { UnsentJobs } from '@/ui/unsentJobs';
import { TILL_WRITES } from './unsent';

test('why a sale was refused that had waited is told in the words of the app, and it can be given up', async () => {
  await initI18n();
  await signInAs(startCompany(), 'cashier');
  await settleScope();
  await enqueueJob('sale', 'create_sale', { id: 'sale', lines: [], tenders: [] }); // without a shift
  await drainOutbox();
  const [job] = await unsyncedJobs('create_sale');
  for (const last_error of [job.last_error, 'no_open_shift'])
    expect(tellJob(TILL_WRITES, { ...job, last_error }).reason).toBe(i18n.t('mobile.pos2.err.no_open_shift'));

  // Rung up again, it must not go out a second time.
  render(<UnsentJobs kinds={TILL_WRITES} />);
  await press('Telefondan sil');
  expect(await unsyncedJobs('create_sale')).toHaveLength(1);
  await act(async () => void phone.alerts.at(-1)?.buttons?.[1].onPress?.());
  await waitFor(() => expect(screen.queryByText('Telefondan sil')).toBeNull());
  expect(await unsyncedJobs('create_sale')).toEqual([]);
});

test('cash for a sale that was on credit already names the sale, until the cashier has read it', async () => {
  await initI18n();
  const company = startCompany();
  await signInAs(company, 'cashier');
  await settleScope();
  const [sale] = company.tables.sales;
  Object.assign(sale, { customer_name: 'Aygün', tenders: [{ type: 'credit', amount: 5 }] });
  await enqueueJob(sale.id, 'create_sale', { id: sale.id });
  await drainOutbox();

  await render(<UnsentJobs kinds={TILL_WRITES} />);
  await screen.findByText(new RegExp(`^${sale.doc_no}, Aygün: `));
  fireEvent.press(screen.getByText('Oldu'));
  await waitFor(() => expect(screen.queryByText(/Aygün/)).toBeNull());
  expect(await unsyncedJobs('create_sale')).toEqual([]);
});
