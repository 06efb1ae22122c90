/*
 * An empty function: calling it changes nothing in the company.
 */
import type { Company } from './company';

export function customers(_company: Company) {}
