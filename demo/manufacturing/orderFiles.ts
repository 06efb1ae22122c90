import type { Company } from '../company';
import { exampleFile } from '../exampleFile';
import { type Ctx, need, now, type Row, refuse } from '../kit';
import type { Person } from '../people';

type Order = {
  path: string;
  one: (c: Ctx) => Row;
  shown: (order: Row) => object;
  note: (order: Row, action: string, by: Person, meta?: object) => void;
};

const KINDS = ['doc', 'photo', 'spec', 'coa', 'other'];
const LARGEST = 15 * 1024 * 1024;

/** A picture as an order has it. */
export const exampleOrderFile = (key: string, name: string, kind: string) => {
  const { filename: file_name, mime_type: content_type, uploaded_at: created_at, ...file } = exampleFile(key, name);
  return { ...file, file_name, content_type, created_at, kind };
};

/** The papers and photos of a production order. */
export function orderFiles({ app }: Company, { path, one, shown, note }: Order) {
  app.post(`${path}/:id/attachments`, async (c) => {
    const me = need(c, 'production_order.create');
    const order = one(c);
    const { file, kind } = await c.req.parseBody();
    if (!(file instanceof File) || file.size === 0) return refuse(422, 'attachment_empty', 'Fayl seçilməyib.');
    if (file.size > LARGEST) return refuse(413, 'attachment_too_large', 'Fayl çox böyükdür.');
    order.attachments.push({
      ...{ id: crypto.randomUUID(), file_name: file.name, content_type: file.type, size_bytes: file.size },
      ...{ kind: KINDS.includes(String(kind)) ? kind : 'other', created_at: now() },
      data: new Uint8Array(await file.arrayBuffer()),
    });
    note(order, 'attachment_added', me);
    return c.json(shown(order), 201);
  });
  const fileOf = (c: Ctx, order: Row): Row =>
    order.attachments.find(({ id }: Row) => id === c.req.param('file')) ??
    refuse(404, 'attachment_not_found', 'Fayl tapılmadı.');
  app.get(`${path}/:id/attachments/:file`, (c) => {
    need(c, 'production_order.view', 'production_order.create');
    const file = fileOf(c, one(c));
    return c.body(file.data, 200, { 'Content-Type': file.content_type || 'application/octet-stream' });
  });
  app.delete(`${path}/:id/attachments/:file`, (c) => {
    const me = need(c, 'production_order.create');
    const order = one(c);
    order.attachments.splice(order.attachments.indexOf(fileOf(c, order)), 1);
    note(order, 'attachment_deleted', me);
    return c.json(shown(order));
  });
}
