import type { Company } from './company';

export function scales(_company: Company) {}
