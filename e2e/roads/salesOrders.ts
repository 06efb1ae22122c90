import type { Page } from 'playwright-core';
import { createCompany } from '../../demo/createCompany';
import type { Row } from '../../demo/kit';
import { PASSWORD, PORTAL_PEOPLE } from '../../demo/people';
import { equal, fault, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
const confirm = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();
const shown = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).first().waitFor();

/** What a trade customer does in the portal. */
async function customerOf(page: Page, base: string) {
  const ask = async (path: string, token = '', data?: object) => {
    const options = { data, headers: { Authorization: `Bearer ${token}` } };
    const answer = await page.request[data ? 'post' : 'get'](`${base}/api/portal${path}`, options);
    if (!answer.ok()) throw new Error(`${path}: ${await answer.text()}`);
    return answer.json();
  };
  const { phone } = PORTAL_PEOPLE.find(({ key }) => key === 'customer-editor') ?? {};
  const { access_token } = await ask('/auth/login', '', { phone, password: PASSWORD });
  return (path: string, data?: object) => ask(path, access_token, data);
}

const fromPortal: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'manager', lang: 'en' });
  const customer = await customerOf(page, base);
  const goods: Row[] = await customer('/catalog');
  const [scarce, plenty] = [5, 60].map((least) => goods.find((one) => Number(one.available_qty) >= least) as Row);
  const there = Number(scarce.available_qty);
  const order = await customer('/orders', {
    lines: [
      { product_id: scarce.product_id, qty: there + 3 },
      { product_id: plenty.product_id, qty: 2 },
    ].slice(0, scarce === plenty ? 1 : 2),
  });

  await page.goto(`${base}/manage/sales/orders`);
  await press(page, new RegExp(order.doc_no));
  await page.getByText(`Only ${there}`).waitFor();
  await press(page, 'Propose a change');
  await page.getByLabel('Note to the customer').fill('The rest comes on Monday');
  await press(page, 'Send to the customer');
  await page.getByText(/has yet to answer. The rest comes on Monday/).waitFor();

  await customer(`/orders/${order.id}/accept-change`, {});
  await page.reload();
  await press(page, '✓ Approve');
  await press(page, 'Start preparing');
  await press(page, 'Agent');
  await press(page, /^Rəşad Həsənov/);
  await press(page, 'Hand over the goods');
  await page.getByText(/The goods are with Rəşad Həsənov/).waitFor();
  const [now] = (await customer('/catalog')).filter((one: Row) => one.product_id === scarce.product_id);
  equal(Number(now.available_qty), 0, 'what is left in the warehouse');

  await press(page, /take payment/i);
  await confirm(page, 'Complete');
  await press(page, /The sale of this order/);
  await shown(page, 'Cash');
};

/** Each order is paid in its own way; the sale says how. */
const paid: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'manager', lang: 'en' });
  const sold = async (how: string) => {
    await press(page, /The sale of this order/);
    await shown(page, how);
  };
  const pickups = createCompany().tables.salesOrders.filter(
    (one) => one.source === 'office' && one.delivery_method === 'pickup' && ['preparing', 'ready'].includes(one.status),
  );
  const [byCard] = pickups.filter((one) => one.payment_terms === 'card');
  const [owed, financed] = pickups.filter((one) => one.payment_terms === 'cash' && one.status === 'ready');
  const openOrder = (order: Row) => page.goto(`${base}/manage/sales/orders/${order.id}`);

  await openOrder(byCard);
  const [file] = await Promise.all([page.waitForEvent('download'), press(page, 'PDF')]);
  equal(/^sales-order-SF-\d+\.pdf$/.test(file.suggestedFilename()), true, 'the printed order');
  await press(page, 'Given to the customer, take payment');
  await confirm(page, 'Complete');
  await sold('Card');

  await openOrder(owed);
  await press(page, 'Give on credit');
  await confirm(page, 'Complete');
  await sold('On credit');

  await openOrder(financed);
  await press(page, 'Give in instalments');
  await page.getByLabel('Down payment').fill('5');
  await page.getByText('Monthly payment').waitFor();
  await press(page, 'Complete the sale');
  await sold('Instalments');
};

const returned: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'owner', lang: 'en' });
  const { deliveries } = createCompany().tables;
  const delivery = deliveries.find(
    (one) => one.status === 'returned' && !one.restocked_at && one.sales_order_id,
  ) as Row;
  const card = `${base}/manage/sales/orders/${delivery.sales_order_id}`;
  await page.goto(card);
  await page.getByText(/First take the goods back into stock/).waitFor();
  await press(page, /^Without a courier/);
  await confirm(page, 'Complete');
  await page.getByText('The returned goods are not back in stock yet.').waitFor();

  await confirm(page, 'OK');
  const number = (await page.getByText(/^📦/).innerText()).slice(3);
  await page.goto(`${base}/manage/delivery/dispatch`);
  await page.getByRole('tab', { name: 'Returned' }).click();
  await press(page, new RegExp(number));
  await press(page, 'Put the goods back into stock');
  await page.getByText(/Back in stock:/).waitFor();
  await page.goto(card);
  await press(page, 'Send to delivery again');
  await page.getByText(/When the courier has delivered/).waitFor();
};

const together: Road = async ({ base, open }) => {
  const order = createCompany().tables.salesOrders.find(
    (one) => one.source === 'office' && one.status === 'submitted',
  ) as Row;
  const [{ page: first }, { page: second }] = [
    await open({ as: 'manager', lang: 'en' }),
    await open({ as: 'owner', lang: 'en' }),
  ];
  for (const page of [first, second]) {
    await page.goto(`${base}/manage/sales/orders`);
    await page.getByPlaceholder('Order number or customer').fill(String(order.doc_no));
    await press(page, new RegExp(String(order.doc_no)));
    await page.getByRole('button', { name: '✓ Approve' }).waitFor();
  }
  await fault(first, { kind: 'delay', ms: 2000, match: 'POST /sales-orders' });
  await press(first, '✓ Approve');
  await first.getByRole('button', { name: 'Reject', disabled: true }).waitFor();
  await first.goBack(); // the answer is still on its way
  await first.getByRole('button', { name: /^Given to the customer/ }).waitFor();
  await first.goBack();
  await first.waitForURL(`${base}/manage/sales/orders`);

  await press(second, '✓ Approve');
  await second.getByRole('alertdialog').getByText('This has changed meanwhile').waitFor();
  await confirm(second, 'OK');
  await second.getByRole('button', { name: '✓ Approve' }).waitFor({ state: 'detached' });
};

export default {
  'an order of the portal is changed with the consent of its customer, handed to an agent and paid in cash': fromPortal,
  'orders are printed and paid by card, on credit and in instalments': paid,
  'of two who approve one order, one is told that the other was quicker; "back" waits for the answer': together,
  'what a courier brings back goes into stock before it goes out again': returned,
};
