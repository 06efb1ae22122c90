import type { Page } from 'playwright-core';
import { equal, loseAnswer, type Road } from '../road';

const TALL = 18_000; // the whole staff at once
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
const confirm = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();

/** The amounts that stand below these words on the page, in qəpik. */
async function amounts(page: Page, label: string): Promise<number[]> {
  const text = await page.evaluate(() => document.body.innerText);
  const found = text.matchAll(new RegExp(`^${label}\\n([\\d,.]+)\\s₼$`, 'gm'));
  return [...found].map(([, amount]) => Math.round(Number(amount.replace(',', '')) * 100));
}
const sum = (all: readonly number[]) => all.reduce((total, one) => total + one, 0);

const month: Road = async ({ base, open }) => {
  const { page: clerk } = await open({ as: 'payroll-clerk', lang: 'en' });
  await clerk.goto(`${base}/manage/hr/payroll/new`);
  await press(clerk, 'Previous month');
  const paid = await clerk.getByText(/^[A-Z][a-z]+ \d{4}$/).innerText();
  await loseAnswer(clerk, '/payroll/runs');
  await clerk.getByRole('button', { name: 'Create' }).dblclick();
  await clerk.getByText('Draft').first().waitFor();
  const run = clerk.url();
  await loseAnswer(clerk, '/calculate');
  await press(clerk, 'Calculate');
  await clerk.getByText(/calculation may still be running/).waitFor();
  await confirm(clerk, 'OK');
  await loseAnswer(clerk, '/submit');
  await clerk.getByRole('button', { name: 'Send for approval' }).dblclick();
  await clerk.getByText('Under review').first().waitFor();
  equal((await clerk.evaluate(() => document.body.innerText)).includes('₼'), false, 'amounts that the clerk sees');

  // The head looks at everybody's pay, and somebody else with the same right has it open, too.
  const { page: head } = await open({ as: 'payroll-head', lang: 'en', height: TALL });
  const { page: owner } = await open({ as: 'owner', lang: 'en', height: TALL });
  await Promise.all([head.goto(run), owner.goto(run)]);
  const people = Number(/\d+/.exec(await head.getByText(/^Employees: \d+/).innerText())?.[0]);
  await head
    .getByRole('button', { name: 'Payslip', exact: true })
    .nth(people - 1)
    .waitFor();
  const [[total, ...net], [gross, ...grosses], ...deducted] = await Promise.all(
    ['Net pay', 'Gross amount', 'Income tax', 'Social insurance \\(DSMF\\)', 'Medical and unemployment', 'Other'].map(
      (label) => amounts(head, label),
    ),
  );
  equal(net.length, people, 'payslips');
  equal([sum(net), sum(grosses)], [total, gross], 'the run as the sum of its people');
  const left = grosses.map((one, i) => one - sum(deducted.map((of) => of[i])));
  equal(left, net, 'what is left of each salary');

  await press(owner, 'Approve');
  await press(head, 'Approve');
  await loseAnswer(head, '/approve');
  await head.getByRole('alertdialog').getByRole('button', { name: 'Approve' }).dblclick();
  await head.getByRole('button', { name: 'Mark as paid' }).waitFor();
  await confirm(owner, 'Approve');
  await owner.getByText('The status has changed meanwhile').waitFor();
  await confirm(owner, 'OK');

  await press(owner, 'Mark as paid');
  await owner.getByRole('radio', { name: 'Cash desk' }).click();
  await press(head, 'Mark as paid');
  await head.getByText('Paid from').waitFor();
  await loseAnswer(head, '/mark-paid');
  await head.getByRole('button', { name: 'Mark as paid' }).last().dblclick();
  await head.getByRole('button', { name: 'Close' }).waitFor();
  await press(owner, 'Mark as paid');
  await owner.getByText(/Only an approved run can be paid/).waitFor();

  // Nobody has got it twice.
  await owner.goto(`${base}/manage/hr/salary`);
  await owner.getByPlaceholder('Search').fill(paid);
  const payments = owner.getByText(new RegExp(`^${paid}\\s· `));
  await payments.nth(people - 1).waitFor();
  equal(await payments.count(), people, 'payments');
};

export default { 'a month is paid once, whoever presses twice or too late and whatever answer is lost': month };
