import type { Company } from '../company';
import { exampleFigures } from './examples';
import { giftReports } from './gifts';
import { moneyReports } from './money';
import { monthEndReports } from './monthEnd';
import { peopleReports } from './people';
import { productMargin } from './productMargin';
import { salesReports } from './sales';
import { stockReports } from './stock';

/** The managers' reports: sums over the books and over what the other workspaces have written. */
export function reports(company: Company) {
  exampleFigures(company);
  salesReports(company);
  peopleReports(company);
  stockReports(company);
  giftReports(company);
  productMargin(company);
  moneyReports(company);
  monthEndReports(company);
}
