import type { Page } from 'playwright-core';
import { createCompany } from '../../demo/createCompany';
import type { Row } from '../../demo/kit';
import { equal, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** Writes with a finger under the caption. */
async function sign(page: Page) {
  await page.getByLabel('Full name of who signs').fill('Vüsal Abbasov');
  const caption = await page
    .getByText(/^Customer's signature/)
    .last()
    .boundingBox();
  if (!caption) throw new Error('there is no place to sign');
  const { x, y } = caption;
  await page.mouse.move(x + 40, y + 90);
  await page.mouse.down();
  await page.mouse.move(x + 160, y + 120, { steps: 6 });
  await page.mouse.up();
}

/** A shop without a deposit limit, where nothing is on its way and no count waits. */
function quietShop(): Row {
  const { stores, customers, placements, settlements } = createCompany().tables;
  const agentOf = (store: Row) => customers.find((row) => row.id === store.customer_id)?.expeditor_name;
  return stores.find(
    (store) =>
      agentOf(store) === 'Rəşad Həsənov' &&
      store.deposit_limit === null &&
      !placements.some((row) => row.location_id === store.id && row.status === 'in_transit') &&
      !settlements.some((row) => row.location_id === store.id && row.status === 'pending_approval'),
  ) as Row;
}

const cycle: Road = async ({ base, open }) => {
  const store = quietShop();
  const card = `${base}/manage/distribution/store/${store.id}`;
  const { page: office } = await open({ as: 'field-manager', lang: 'en' });
  await office.goto(card);
  await press(office, 'Give goods');
  await press(office, 'Repeat the last one');
  await press(office, /^Send · /);
  await office.getByText('GOODS ON THE WAY').waitFor();
  const placement = /GOODS ON THE WAY\s[^K]*(KY-\d+)/.exec(await office.locator('body').innerText())?.[1];

  const { page: agent } = await open({ as: 'agent', lang: 'en' });
  await agent.goto(`${base}/field/deliver?customer=${store.customer_id}`);
  await agent.getByText(new RegExp(`^${placement} · \\d\\d\\.`)).waitFor();
  await press(agent, 'Confirm delivery');
  await sign(agent);
  await press(agent, 'Delivered');
  await agent.getByText(new RegExp(`^${placement} · \\d\\d\\.`)).waitFor({ state: 'detached' });

  await agent.goto(`${base}/field/settle?store=${store.id}`);
  await agent.getByRole('textbox', { name: /Sold/ }).first().fill('2');
  await agent
    .getByRole('textbox', { name: /Returned/ })
    .first()
    .fill('1');
  await agent.getByText("Doesn't sell").first().click();
  await press(agent, 'All');
  for (const field of ['Warehouse for the returned goods', 'From which warehouse']) {
    await press(agent, field);
    await agent.getByRole('dialog').getByText('Mərkəzi anbar').click();
  }
  await press(agent, 'Send for approval');
  await sign(agent);
  await press(agent, 'Save the signature');
  await agent.getByText('Awaiting approval').first().waitFor();
  const count = /KS-\d+/.exec(await agent.locator('body').innerText())?.[0] as string;

  /** How many of the first product stand on the shelf. */
  const onShelf = async () => {
    await office.goto(card);
    return Number.parseFloat(
      await office
        .getByText(/^\d+\spcs × /)
        .first()
        .innerText(),
    );
  };
  const before = await onShelf();
  await office.goto(`${base}/manager/approvals`);
  await press(office, new RegExp(count));
  await press(office, /^Approve · /);
  await office.getByRole('tab', { name: 'Approvals' }).waitFor();
  equal(await onShelf(), before - 3, 'what is left after two were sold and one came back');
  await office
    .getByText(new RegExp(`^${count} → SF-`))
    .first()
    .waitFor();
  await office.getByText('GOODS ON THE WAY').waitFor(); // the two that were sold are replaced
};

export default { 'goods are placed in a shop, delivered, counted, signed for and approved': cycle };
