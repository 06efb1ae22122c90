/*
 * Takes a company and leaves it as it is.
 */
import type { Company } from './company';

export function customerCard(_company: Company) {}
