/*
 * Registers the HTTP routes through which a car is taken in, worked on and handed over, all of
 * them working on rows in `tables.workOrders`. Reception creates the order with its jobs, the
 * stage and estimate routes move it on, and the job, part, photo and checklist routes fill it.
 * Handlers change the found row in place, and many answer with the whole order through `answer`,
 * so the next request sees what the last one left. Uploaded bytes stay apart, in a map in memory
 * that lives as long as this setup, and are reached by id.
 */
import type { Company } from '../company';
import { exampleFile } from '../exampleFile';
import { body, type Ctx, dec, done, find, may, need, notFound, now, type Row, refuse, search } from '../kit';
import { tellWorkshop } from './exampleWorkOrders';
import { mechanicsDay } from './mechanic';
import {
  carOf,
  isClosed,
  madeAt,
  mechanics,
  mustBeOpen,
  newJob,
  newWorkOrder,
  partLine,
  showOrder,
  showOrderRow,
  timer,
  visitsOf,
} from './workOrders';
import { workshopLists } from './workshopLists';
import { workshopPlan } from './workshopPlan';

const USES = ['avto.service', 'avto.manage'];
const READS = [...USES, 'avto.view'];

/**
 * Keyed by the stage an order goes to; the list holds the stages it may come from. So `ready` to
 * `delivered` passes, while `received` to `delivered` is refused. `approval` is no key, because
 * only sending the estimate sets it, and `delivered` and `cancelled` stand in no list, so no move
 * leads out of them.
 */
const MOVES: Record<string, string[]> = {
  diagnosis: ['received'],
  in_work: ['received', 'diagnosis', 'approval', 'paused', 'waiting_parts', 'ready'],
  paused: ['in_work'],
  waiting_parts: ['in_work'],
  ready: ['in_work', 'paused', 'waiting_parts'],
  delivered: ['ready'],
  cancelled: ['received', 'diagnosis', 'approval', 'in_work', 'paused', 'waiting_parts', 'ready'],
};

/** The car workshop: its work orders, plan, mechanics and lists. */
export function workshop(company: Company) {
  const { app, tables, books } = company;
  // Cars that are already in the table are kept, while the work orders start empty. Both arrays
  // exist before `company` is handed to the calls below.
  tables.avtoCars ??= [];
  tables.workOrders = [];
  workshopLists(company);
  tellWorkshop(company);

  // Reads the table at each call instead of holding the array, so it follows if the property is
  // ever given another one.
  const orders = () => tables.workOrders;
  const orderOf = (c: Ctx) => find(orders(), c.req.param('id'));
  const answer = (c: Ctx, order: Row) => c.json(showOrder(tables, order));
  // The common gate of the routes that change an order: permission first, then the lookup, then
  // the check that it is still open. Without `perms` it asks for `USES`. Callers change the row it
  // returns directly.
  const open = (c: Ctx, ...perms: string[]) => {
    need(c, ...(perms.length ? perms : USES));
    const order = orderOf(c);
    mustBeOpen(order);
    return order;
  };

  mechanicsDay(company);
  workshopPlan(company);

  // ---------------------------------------------------------------- what the forms choose from

  app.get('/avto/service/mechanics', (c) => {
    need(c, ...USES);
    return c.json(mechanics().map(({ id, name }) => ({ id, name })));
  });
  app.get('/avto/service/lookup', (c) => {
    need(c, ...USES);
    // Cut to ten before the mapping, so visits are gathered for those cars only.
    const found = search(tables.avtoCars, c.req.query('q'), ['vin', 'plate']).slice(0, 10);
    return c.json(
      found.map((car) => ({
        ...carOf(tables, car.id),
        mileage_km: car.mileage_km ?? null,
        visits: visitsOf(tables, car.id),
        owner: car.owner ?? null,
      })),
    );
  });
  app.get('/avto/service/parts', (c) => {
    need(c, ...USES, 'avto.mechanic');
    // Joins the numbers of a part into one text, so that "A1" and "B2" become "A1 B2" and a search
    // finds either. The map's keys also tell which products are parts at all; the others are left
    // out below.
    const numbers = new Map(
      tables.avtoParts.map((part) => [part.id, part.numbers.map((one: Row) => one.number).join(' ')]),
    );
    const parts = tables.products
      .filter((one) => numbers.has(one.id))
      .map((one) => ({ ...one, number: numbers.get(one.id) }));
    const found = search(parts as unknown as Row[], c.req.query('q'), ['name_az', 'barcode', 'number']).slice(0, 30);
    return c.json(
      found.map(({ id, name_az: name, barcode, sale_price }) => {
        // Counts the first location only, the same one from which the issue route takes parts.
        const on_hand = dec(books.stock.qty(id, tables.locations[0].id), 3);
        return { id, name, barcode, on_hand, sale_price };
      }),
    );
  });

  // ---------------------------------------------------------------- orders

  app.get('/avto/service/orders', (c) => {
    need(c, ...READS);
    const stages = c.req.queries('stage') ?? [];
    // Stages that are asked for are shown even if they are closed ones; with none asked for, the
    // closed orders are left out.
    const shown = orders().filter((order) => (stages.length > 0 ? stages.includes(order.stage) : !isClosed(order)));
    // Puts the car and the customer into plain texts for the search. They are added to a copy, so
    // the stored order doesn't get them; an order whose car isn't found has no car text but can
    // still be found by the rest.
    const named = shown.map((order) => {
      const car = carOf(tables, order.vehicle_id);
      return {
        ...order,
        car: car && [car.vin, car.plate, car.make, car.model].join(' '),
        who: `${order.customer?.name} ${order.customer?.phone}`,
      };
    });
    const found = search(named as Row[], c.req.query('q'), ['wo_no', 'car', 'who']);
    return c.json(found.map((order) => showOrderRow(tables, order)));
  });
  app.get('/avto/service/orders/:id', (c) => {
    need(c, ...READS);
    return answer(c, orderOf(c));
  });
  app.post('/avto/service/orders', async (c) => {
    need(c, ...USES);
    const sent = await body(c);
    const known = tables.avtoCars.find((car) => (sent.vehicle_id ? car.id === sent.vehicle_id : car.vin === sent.vin));
    // A car that isn't in the table may still be taken in, provided a VIN or a plate comes with
    // it.
    if (!known && !sent.vin && !sent.plate) refuse(422, 'car_missing', 'Avtomobil seçilməyib.');
    // Receiving a booking removes it from the table at the end of this route, so a second
    // reception with the same id ends here. The check stands before anything is stored, so a
    // refusal leaves no new car behind.
    if (sent.booking_id && !tables.avtoBookings.some((one) => one.id === sent.booking_id)) {
      refuse(409, 'booking_received', 'Bu yazılış artıq qəbul edilib.');
    }
    const { vin, make, model, year, plate, mileage_km } = sent;
    const { customer_id, customer_name: name, customer_phone: phone } = sent;
    const owner = name || phone ? { id: customer_id, name, phone } : null;
    // A new car gets the sent customer as its owner. A known car keeps the owner it has, and the
    // customer is written on the order only.
    const car = known ?? {
      id: crypto.randomUUID(),
      origin: 'customer',
      stage: 'customer',
      vin,
      make,
      model,
      year,
      plate,
      owner,
    };
    if (!known) tables.avtoCars.push(car);
    // Without a reading, or with 0, the car keeps its earlier mileage.
    if (mileage_km) car.mileage_km = mileage_km;
    const { fuel_pct, items_left, spare_wheel, keys_count, promised_at, contact_channel, damages = [] } = sent;
    const { kind, bay_id, planned_start, complaint, booking_id } = sent;
    // The signature fields start as null; the signature route fills them and refuses once there is
    // a name.
    const order = newWorkOrder(tables, {
      ...{ kind, bay_id, planned_start, complaint, mileage_km, customer: owner, vehicle_id: car.id },
      reception: {
        ...{ fuel_pct, items_left, spare_wheel, keys_count, promised_at, contact_channel, damages },
        ...{ signed_name: null, signed_at: null, signature_id: null },
      },
    });
    for (const job_type_id of sent.job_type_ids ?? []) order.jobs.push(newJob(tables, order, { job_type_id }));
    // One returning job is enough to mark the whole order, so the jobs must be in place first.
    order.comeback = order.jobs.some((job: Row) => job.comeback);
    tables.avtoBookings = tables.avtoBookings.filter((one) => one.id !== booking_id);
    return c.json(showOrder(tables, order), 201);
  });
  app.post('/avto/service/orders/:id/stage', async (c) => {
    const order = open(c);
    const { stage } = await body(c);
    if (!MOVES[stage]?.includes(order.stage)) refuse(409, 'stage_wrong', 'Bu mərhələyə keçmək olmaz.');
    const isBusy = order.jobs.some((job: Row) => job.work_status === 'running');
    // Asks `isClosed` about a copy that already has the new stage, so the order is untouched if
    // this refuses. Pausing isn't stopped by a running job: its timer is paused below.
    if (isBusy && isClosed({ ...order, stage })) refuse(409, 'job_running', 'Naryad üzrə iş gedir.');
    // Starting work counts as consent for the jobs still pending. `approved_at` keeps a time it
    // already has; otherwise it becomes now if an estimate was sent, and stays empty if none was.
    if (stage === 'in_work') {
      for (const job of order.jobs) if (job.approval === 'pending') job.approval = 'approved';
      order.approved_at ??= order.approval_sent_at && now();
    }
    // The timers are stopped while the order still has its old stage; that changes only after
    // this.
    if (stage === 'paused')
      for (const job of order.jobs) if (job.work_status === 'running') timer(tables, order, job, 'pause', now());
    if (stage === 'delivered') order.delivered_at = now();
    order.stage = stage;
    return answer(c, order);
  });
  app.post('/avto/service/orders/:id/estimate/send', (c) => {
    const order = open(c);
    if (!order.jobs.some((job: Row) => job.approval === 'pending')) {
      refuse(409, 'nothing_to_approve', 'Təsdiq gözləyən iş yoxdur.');
    }
    const approval_path = `/estimate/${order.wo_no.toLowerCase()}`;
    // A new estimate opens a new round, so the earlier approval time is cleared. The path is the
    // order number in small letters: "WO-12" gives "/estimate/wo-12".
    Object.assign(order, { stage: 'approval', approval_path, approval_sent_at: now(), approved_at: null });
    return answer(c, order);
  });
  // The customer answers on the company's site: all is approved but what he declines.
  app.post('/demo/avto/estimate/:id', async (c) => {
    const order = orderOf(c);
    const { declined = [] } = await body(c);
    for (const job of order.jobs) {
      // Only pending jobs take an answer, so one approved earlier stays approved even if its id is
      // among the declined. The stage isn't changed here; work starts through the stage route.
      if (job.approval === 'pending') job.approval = declined.includes(job.id) ? 'declined' : 'approved';
    }
    order.approved_at = now();
    return answer(c, order);
  });

  // ---------------------------------------------------------------- jobs and parts

  app.post('/avto/service/orders/:id/jobs', async (c) => {
    const order = open(c);
    order.jobs.push(newJob(tables, order, await body(c)));
    return answer(c, order);
  });
  // Looks only among the jobs of this order, so the id of another order's job isn't found.
  const jobOf = (order: Row, c: Ctx): Row => find(order.jobs as Row[], c.req.param('job'));
  app.patch('/avto/service/orders/:id/jobs/:job', async (c) => {
    const order = open(c);
    const job = jobOf(order, c);
    if (job.work_status === 'running') refuse(409, 'job_running', 'İş gedir.');
    // The id comes last, so a sent one can't replace it and break later lookups.
    Object.assign(job, await body(c), { id: job.id });
    return answer(c, order);
  });
  app.delete('/avto/service/orders/:id/jobs/:job', (c) => {
    const order = open(c);
    const job = jobOf(order, c);
    // A job with runs has recorded work and must stay.
    if (job.runs.length > 0) refuse(409, 'job_started', 'Başlanmış işi silmək olmaz.');
    // Relies on `jobOf` giving the very object in the list: for a copy `indexOf` would be -1, and
    // `splice` would take out the last job.
    order.jobs.splice(order.jobs.indexOf(job), 1);
    return answer(c, order);
  });
  app.post('/avto/service/jobs/:job/:action{start|pause|finish}', (c) => {
    need(c, ...USES);
    // The path names only the job, so its order is searched for first. The pattern lets through
    // just the three actions.
    const order = orders().find((one) => one.jobs.some((job: Row) => job.id === c.req.param('job'))) ?? notFound();
    timer(tables, order, jobOf(order, c), c.req.param('action'), madeAt(c));
    return answer(c, order);
  });

  app.post('/avto/service/orders/:id/parts', async (c) => {
    const order = open(c);
    const { product_id, qty } = await body(c);
    order.parts.push(partLine(tables, product_id, qty));
    return answer(c, order);
  });
  app.post('/avto/service/orders/:id/parts/:line/issue', (c) => {
    const order = open(c);
    const line = find(order.parts as Row[], c.req.param('line'));
    // Issues what is there, up to what is still owed. With 4 ordered, 1 issued and 2 in stock, 3
    // are left and 2 are given; `issued_qty` becomes 3, and a later call can give the last one.
    const left = Number(line.qty) - Number(line.issued_qty);
    if (left <= 0) refuse(409, 'already_issued', 'Hissə artıq verilib.');
    const location_id = tables.locations[0].id;
    const there = books.stock.qty(line.product_id, location_id);
    if (there <= 0) refuse(409, 'part_out_of_stock', 'Hissə anbarda yoxdur.');
    const given = Math.min(left, there);
    books.stock.move({
      product_id: line.product_id,
      location_id,
      delta: -given,
      reason: 'issue',
      ref_doc_no: order.wo_no,
    });
    line.issued_qty = dec(Number(line.issued_qty) + given, 3);
    return answer(c, order);
  });

  // ---------------------------------------------------------------- the act, the photos, the checklist

  const files = new Map<string, { type: string; data: Uint8Array<ArrayBuffer> }>();
  // Stores the upload under a new id and hands back the other form fields. A missing or empty file
  // is refused before anything is stored.
  const keep = async (c: Ctx) => {
    const { file, ...fields } = await c.req.parseBody();
    if (!(file instanceof File) || file.size === 0) return refuse(422, 'empty_file', 'Fayl boşdur.');
    const id = crypto.randomUUID();
    files.set(id, { type: file.type, data: new Uint8Array(await file.arrayBuffer()) });
    return { id, fields };
  };
  const example = exampleFile('avto photo', 'photo');
  app.get('/avto/service/orders/:id/files/:file', (c) => {
    need(c, ...READS, 'avto.mechanic');
    // An id without stored bytes gets the example picture instead of an error.
    const { type, data } = files.get(c.req.param('file')) ?? {
      type: example.mime_type,
      data: new Uint8Array(example.data),
    };
    return c.body(data, 200, { 'Content-Type': type });
  });
  app.post('/avto/service/orders/:id/photos', async (c) => {
    // Called for its checks alone. The order isn't changed; the caller gets the id of the stored
    // photo.
    open(c);
    return c.json({ id: (await keep(c)).id }, 201);
  });
  app.put('/avto/service/orders/:id/damages', async (c) => {
    const order = open(c);
    // Replaces the whole list, so the caller sends the damages that stay as well.
    order.reception.damages = (await body(c)).damages;
    return answer(c, order);
  });
  app.post('/avto/service/orders/:id/signature', async (c) => {
    const order = open(c);
    // Checked before `keep`, so a refused second signature stores no file.
    if (order.reception.signed_name) refuse(409, 'already_signed', 'Akt artıq imzalanıb.');
    const { id, fields } = await keep(c);
    Object.assign(order.reception, { signed_name: fields.signed_name, signed_at: now(), signature_id: id });
    return done(c);
  });
  const lineOf = (order: Row, c: Ctx): Row => find(order.inspection as Row[], c.req.param('line'));
  /** The mechanic is done with a car that is ready; the adviser may still add to its checklist. */
  const mayCheck = (c: Ctx, order: Row) => {
    const person = need(c, ...USES, 'avto.mechanic');
    mustBeOpen(order);
    if (order.stage === 'ready' && !may(person, ...USES)) refuse(409, 'order_closed', 'Naryad bağlanıb.');
  };
  app.patch('/avto/service/orders/:id/inspection/:line', async (c) => {
    const order = orderOf(c);
    mayCheck(c, order);
    // These two are dropped so that a change can't tie the line to another order or item.
    const { wo_id: _, item_id: __, ...change } = await body(c);
    return c.json(Object.assign(lineOf(order, c), change));
  });
  app.post('/avto/service/orders/:id/inspection/:line/photos', async (c) => {
    const order = orderOf(c);
    mayCheck(c, order);
    // Found before the upload is kept, so an unknown line leaves no stored file.
    const line = lineOf(order, c);
    line.photo_ids.push((await keep(c)).id);
    return c.json({ photo_ids: line.photo_ids }, 201);
  });
}
