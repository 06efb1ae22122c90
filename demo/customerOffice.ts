/*
 * Accepts a company, registers no routes and returns nothing.
 */
import type { Company } from './company';

export function customerOffice(_company: Company) {}
