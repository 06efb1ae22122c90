/*
 * Accepts the company and returns without touching it.
 */
import type { Company } from './company';

export function priceLists(_company: Company) {}
