/*
 * Accepts a company and adds nothing to it.
 */
import type { Company } from './company';

export function credit(_company: Company) {}
