import type { Company } from '../company';
import { body, type Ctx, dec, later, need, notFound, type Row, refuse } from '../kit';
import { pack } from '../sheet';
import { voenOf } from './counterparties';
import { monthAt, mustBePeriod } from './periods';
import { EDIT, sees } from './report';
import { type Paper, papersOf } from './trade';
import { isInvoiced } from './vat';

const WRITES = ['eqf.export', 'accounting.post', EDIT];
const READS = ['accounting.view', 'eqf.export'];

/** What became of last month's e-invoices, in the order of their days: everything that can happen to one. */
const STORY: object[] = [
  { status: 'accepted', portal_serial: 'EQ-2207418' },
  { status: 'pending' }, // its buyer has no tax number
  { status: 'exported' },
  { status: 'submitted', resubmissions: 2 },
  { status: 'rejected', rejection_reason: 'Malın kodu səhvdir', resubmissions: 1 },
  { status: 'cancelled' },
  { status: 'not_required' },
  { status: 'pending', issues: ['product_tax_code'] },
  { status: 'pending', issues: ['no_lines', 'seller_voen'] },
  { status: 'exported' },
];
const ISSUES: Record<string, string> = {
  buyer_voen: 'Alıcının VÖEN-i yoxdur',
  seller_voen: 'Şirkətin VÖEN-i yoxdur',
  product_tax_code: 'Malın kodu yoxdur',
  no_lines: 'Sənəddə sətir yoxdur',
};
/** From which states an action leads on, and to which. */
const STEPS: Record<string, [from: string[], to: string]> = {
  export: [['pending', 'rejected'], 'exported'],
  submit: [['exported'], 'submitted'],
  accept: [['exported', 'submitted'], 'accepted'],
  reject: [['exported', 'submitted'], 'rejected'],
  require: [['not_required'], 'pending'],
};

/** The e-invoices for the company's own sales, on their way to the portal. */
export function eInvoices(company: Company) {
  const { app, tables } = company;
  /** What differs from a new one, by the sale; a correction has an id of its own and names the sale in `of`. */
  later(tables, 'eDocuments', () => {
    const last = invoicesOf(monthAt(-1));
    const told = last.slice(0, STORY.length).map((paper, i): Row => ({ id: paper.id, ...STORY[i] }));
    const correction = last[0] && { id: `${last[0].id}-1`, of: last[0].id, kind: 'correction', status: 'pending' };
    return correction ? [...told, correction] : told;
  });
  const invoicesOf = (month: string) =>
    papersOf(company)
      .filter((paper) => paper.kind === 'sale' && isInvoiced(paper) && paper.date.startsWith(month))
      .sort((a, b) => (a.date < b.date ? -1 : 1));

  const show = (paper: Paper, state: Row = { id: paper.id }) => {
    const old = paper.date.slice(0, 7) < monthAt(-1);
    const { id, of: _, issues = [], ...more } = state;
    const voen = voenOf(paper.party);
    const found = [...(voen ? [] : ['buyer_voen']), ...issues];
    return {
      id,
      kind: 'invoice',
      status: old ? 'accepted' : 'pending',
      source_doc_no: paper.doc_no,
      doc_date: paper.date,
      amount: dec(paper.gross),
      party_name: paper.party?.name ?? null,
      voen,
      portal_serial: old ? `EQ-${paper.id.slice(0, 7).toUpperCase()}` : null,
      rejection_reason: null,
      resubmissions: 0,
      ...more,
      issues: found.map((code) => ({ code, message: ISSUES[code] })),
    };
  };
  const stateOf = (id: string) => tables.eDocuments.find((one) => one.id === id);
  const outbox = (month: string) => {
    const papers = invoicesOf(month);
    const corrections = tables.eDocuments.flatMap((row) => {
      const paper = papers.find((one) => one.id === row.of);
      return paper ? [show(paper, row)] : [];
    });
    return [...corrections, ...papers.map((paper) => show(paper, stateOf(paper.id)))];
  };
  const one = (c: Ctx) => {
    const id = c.req.param('id') ?? '';
    const state = stateOf(id);
    const paper = papersOf(company).find((it) => it.id === (state?.of ?? id)) ?? notFound();
    return { id, state, document: show(paper, state) };
  };
  const xml = ({ source_doc_no, voen, amount }: Pick<ReturnType<typeof show>, 'source_doc_no' | 'voen' | 'amount'>) =>
    `<?xml version="1.0" encoding="UTF-8"?>\n<eqaime no="${source_doc_no}" voen="${voen}" cem="${amount}"/>\n`;

  const PATH = '/finance/edocuments';
  app.get(`${PATH}/outbox`, (c) => {
    sees(c, ...READS);
    const items = outbox(mustBePeriod(c.req.query('period'), 'month'));
    const states = [...new Set(items.map((item) => item.status))];
    const counts = Object.fromEntries(
      states.map((status) => [status, items.filter((item) => item.status === status).length]),
    );
    return c.json({ items, counts });
  });
  app.get(`${PATH}/package.zip`, (c) => {
    sees(c, ...READS);
    const ready = outbox(mustBePeriod(c.req.query('period'), 'month')).filter((item) => item.status === 'exported');
    if (ready.length === 0) refuse(404, 'not_found', 'Bu ay üçün hazır e-qaimə yoxdur.');
    const files = Object.fromEntries(ready.map((item) => [`${item.source_doc_no}.xml`, xml(item)]));
    return c.body(new Uint8Array(pack(files)), 200, { 'Content-Type': 'application/zip' });
  });
  app.get(`${PATH}/:id/file`, (c) => {
    sees(c, ...READS);
    const { document } = one(c);
    if (!['exported', 'submitted', 'accepted'].includes(document.status))
      refuse(409, 'invalid_status', 'E-qaimə hələ hazır deyil.');
    return c.body(xml(document), 200, { 'Content-Type': 'application/xml' });
  });
  const put = (id: string, fields: object) => {
    const known = stateOf(id);
    if (known) Object.assign(known, fields);
    else tables.eDocuments.push({ id, ...fields });
  };
  app.post(`${PATH}/:id/correction`, (c) => {
    need(c, ...WRITES);
    const { id, state, document } = one(c);
    if (document.status !== 'accepted') refuse(409, 'invalid_status', 'Yalnız qəbul edilmiş e-qaimə düzəldilir.');
    const of = state?.of ?? id;
    const n = tables.eDocuments.filter((row) => row.of === of).length + 1;
    put(`${of}-${n}`, { of, kind: 'correction', status: 'pending' });
    return c.json({ id: `${of}-${n}` }, 201);
  });
  app.post(`${PATH}/:id/:action{export|submit|accept|reject|require}`, async (c) => {
    need(c, ...WRITES);
    const { id, document } = one(c);
    const { action } = c.req.param();
    const { serial, reason } = await body(c);
    const [from, status] = STEPS[action];
    if (!from.includes(document.status)) refuse(409, 'invalid_status', 'E-qaimənin statusu dəyişib.');
    if (action === 'export' && document.issues.length > 0)
      refuse(422, 'eqf_incomplete', 'E-qaimə üçün məlumat çatmır.');
    if (action === 'accept' && !serial) refuse(422, 'serial_required', 'Portalın seriyasını yazın.');
    if (action === 'reject' && !reason) refuse(422, 'reason_required', 'Səbəb yazın.');
    const again = document.status === 'rejected' ? 1 : 0;
    put(id, {
      status,
      resubmissions: document.resubmissions + again,
      ...(again && { rejection_reason: null }),
      ...(serial && { portal_serial: serial }),
      ...(reason && { rejection_reason: reason }),
    });
    return c.body(null, 204);
  });
}
