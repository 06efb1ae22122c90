const ID = '([^/?#]+)';
const under = (path: string, words: string) => new RegExp(`^${path}/(${words})`);
const exact = (path: string) => new RegExp(`^${path}(\\?.*)?$`);

/** The server names pages of the company's web front end. Of several rows that fit the first one counts. */
const ROUTES: [link: RegExp, route: string][] = [
  [new RegExp(`^/accounting/journal/${ID}`), '/manage/finance/accounting/journal/$1'],
  [exact('/accounting/journal'), '/manage/finance/accounting/journal$1'],
  [new RegExp(`^/accounting/gl/${ID}`), '/manage/finance/accounting/account/$1'],
  [
    under(
      '/accounting',
      'approvals|accounts|dimensions|settings|fiscal-periods|trial-balance|income-statement|balance-sheet',
    ),
    '/manage/finance/accounting/$1',
  ],
  [exact('/finance/closing'), '/manage/finance/closing$1'],
  [/^\/finance\/period-locks/, '/manage/finance/closing/locks'],
  [exact('/finance/vat'), '/manage/finance/vat$1'],
  [/^\/finance\/edocuments\?status=rejected/, '/manage/finance/edocs?tab=rejected'],
  [exact('/finance/edocuments'), '/manage/finance/edocs$1'],
  [/^\/finance\/counterparties/, '/manage/finance/accounting/approvals'],
  [/^\/finance\/opening-balances/, '/manage/finance/opening'],
  [new RegExp(`^/finance/expenses/${ID}`), '/manage/finance/expenses/$1'],
  [/^\/finance\/expenses/, '/manage/finance/expenses'],
  [under('/finance', 'cash-book|aging|receipts'), '/manage/finance/$1'],
  [/^\/finance\/dashboard/, '/manage/finance/accounting/dashboard'],
  [/^\/inventory\/?$/, '/manage/inventory'],
  [exact('/tax/calendar'), '/manage/finance/tax'],
  [/^\/tax\/(vat|eqaime|declarations|profit|settings)(\?.*)?$/, '/manage/finance/tax/$1$2'],
  [exact('/tax/financial-statements'), '/manage/finance/tax/fs$1'],
  [new RegExp(`^/tax/filings/([^/]+)/${ID}`), '/manage/finance/tax/$1/$2'],
  [/^\/tax\/?$/, '/manage/finance/tax/centre'],
];

/** The screen for a link from the server; null for a task that only the web front end has. */
export function mobileRoute(link: string | null | undefined): string | null {
  for (const [pattern, route] of ROUTES) {
    const found = link && pattern.exec(link);
    if (!found) continue;
    if (found.slice(1).some((part) => part === '.' || part === '..')) return null; // would lead elsewhere
    return route.replace(/\$(\d)/g, (_, n) => found[n] ?? '');
  }
  return null;
}
