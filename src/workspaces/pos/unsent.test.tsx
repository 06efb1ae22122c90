import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { enqueueJob, unsyncedJobs } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { drainOutbox } from '@/core/sync';
import { initI18n } from '@/i18n/i18n';
import { UnsentJobs } from '@/ui/unsentJobs';
import { TILL_WRITES } from './unsent';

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
