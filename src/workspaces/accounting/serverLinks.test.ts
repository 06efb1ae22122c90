import { mobileRoute } from './serverLinks';

test.each([
  ['/accounting/journal/7/lines', '/manage/finance/accounting/journal/7'],
  ['/accounting/journal?status=draft', '/manage/finance/accounting/journal?status=draft'],
  ['/accounting/journal/', null],
  ['/accounting/journal/..', null],
  ['/accounting/trial-balance?from=2026-01-01', '/manage/finance/accounting/trial-balance'],
  ['/finance/edocuments?status=rejected&page=2', '/manage/finance/edocs?tab=rejected'],
  ['/finance/edocuments?status=sent', '/manage/finance/edocs?status=sent'],
  ['/finance/expenses/12/edit', '/manage/finance/expenses/12'],
  ['/finance/expenses', '/manage/finance/expenses'],
  ['/tax/calendar?month=3', '/manage/finance/tax'],
  ['/tax/vat?period=2026-03', '/manage/finance/tax/vat?period=2026-03'],
  ['/tax/filings/vat/2026-03', '/manage/finance/tax/vat/2026-03'],
  ['/tax/filings/../2026-03', null],
  ['/hr/employees', null],
  ['', null],
  [null, null],
])('%s leads to %s', (link, route) => expect(mobileRoute(link)).toBe(route));
