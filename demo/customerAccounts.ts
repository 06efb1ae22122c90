/*
 * Exports a function that takes a company and does nothing.
 */
import type { Company } from './company';

export function customerAccounts(_company: Company) {}
