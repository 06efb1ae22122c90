import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { fmtDate } from '@/ui/format';
import type { Kinds } from '@/ui/toldJobs';
import { editRefusal } from '@/workspaces/sales/errors';
import type { OrderEdit } from './orderEdit';
import type { FieldPayment } from './payments';
import type { CustomerRequestInput } from './requests';

/** The queued writes of an agent. */
export const FIELD_WRITES: Kinds = {
  field_payment: ({ amount, method, note }: FieldPayment) => ({
    name: textOf('mobile.home.activity_type.payment'),
    sum: amount,
    more: [codeText('dist.method.', method), note],
  }),
  order_edit: ({ delivery_date, payment_terms, notes }: OrderEdit, refused) => ({
    name: textOf('mobile.ui.unsent_edit'),
    reason: editRefusal(refused),
    more: [codeText('mobile.sales2.terms_', payment_terms), delivery_date && fmtDate(delivery_date), notes],
  }),
  create_customer_request: (request: CustomerRequestInput) => ({
    name: `${textOf('mobile.field.cr_new')}: ${request.name}`,
    more: [request.phone, request.contact_person, request.address, request.tax_id, request.note],
  }),
};
