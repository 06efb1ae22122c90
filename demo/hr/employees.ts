import type { Company } from '../company';
import { resource } from '../kit';

export function employees({ app, tables }: Company) {
  resource(app, '/employees', tables.employees, {
    write: ['hr.write'],
    search: ['name', 'phone', 'employee_no'],
    filters: ['active'],
    required: ['name'],
  });
}
