import type { Company } from '../company';
import { earnings } from './earnings';
import { tellPayroll } from './examplePayroll';
import { payrollInputs } from './inputs';
import { salaryPayments } from './payments';
import { simplePayslips } from './payslips';
import { payrollReports } from './reports';
import { payRules } from './rules';
import { payrollRuns } from './runs';

const TABLES = ['payrollRuns', 'salaryAdvances', 'payrollLoans', 'payrollInputs', 'retroAdjustments', 'payslips'];

/** What the staff is paid. */
export function payroll(company: Company) {
  for (const name of TABLES) company.tables[name] = [];
  payRules(company);
  payrollRuns(company);
  payrollInputs(company);
  salaryPayments(company);
  simplePayslips(company);
  earnings(company);
  payrollReports(company);
  tellPayroll(company);
}
