/*
 * Joins the fixed-asset parts to one company: it starts an empty list of counts, hands the company
 * to each part in turn, then ties the asset tables to the cards and disposals kept in the books.
 */
import type { Company } from '../company';
import { later } from '../kit';
import { assetActs } from './acts';
import { assetCounts } from './counts';
import { assetDisposals } from './disposals';
import { tellAssets } from './exampleAssets';
import { assetIntake } from './intake';
import { assetRegister } from './register';
import { assetReports } from './reports';
import { assetRuns } from './runs';
import { assetSettings } from './settings';
import { assetTaxBook } from './taxBook';

/** What the company owns for long: its cards, and what is done with them. Comes after the journal, which it writes into. */
export function fixedAssets(company: Company) {
  const { tables, books } = company;
  const { assets } = books;
  tables.assetCounts = [];
  assetSettings(company);
  assetTaxBook(company);
  assetActs(company);
  assetDisposals(company);
  assetIntake(company);
  assetRuns(company);
  assetReports(company);
  assetCounts(company);
  assetRegister(company);

  assets.begin(() => tellAssets(company));
  later(tables, 'fixedAssets', () => assets.cards());
  later(tables, 'assetDisposals', () => assets.disposals());
  // The getter has to be taken before `journal` gets a new one, which would hide it. Its entries
  // come first, then the early ones; with no getter, only the early ones remain.
  const written = Object.getOwnPropertyDescriptor(tables, 'journal')?.get;
  later(tables, 'journal', () => [...(written?.call(tables) ?? []), ...assets.earlyEntries()]);
}
