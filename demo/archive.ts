/*
 * Takes a company and does nothing with it, registering no routes.
 */
import type { Company } from './company';

export function archive(_company: Company) {}
