/*
 * Handles requests to change a recipe, from a draft copy through approval to the switch between
 * versions. Creating a request copies the recipe with newVersion; submit opens the approval
 * stages, and once each is approved the new version can replace the old. There is no timer: due
 * applies an approved request when it is next read or decided on, so reading can change data. The
 * answers set both versions side by side, with costs, lines and operations compared.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, need, now, type Row, refuse } from '../kit';
import type { Person } from '../people';
import { activate } from './boms';
import { materialCost, routingFor, treeOf, workOf } from './costs';
import { numberAfter } from './goods';
import { sees } from './rights';

const STAGES = ['quality', 'manager'];
/**
 * The substitute is not in this list, because compareLines reports it by product name instead of
 * by id. The work center of an operation is treated likewise.
 */
const LINE_FIELDS =
  'qty uom wastage_pct issue_method operation_seq unit_cost component_type is_optional cost_included'.split(' ');
const OPERATION_FIELDS = ['name', 'setup_min', 'run_min', 'per_qty', 'operators'];
/**
 * Builds new objects at each call, since the decisions are written straight into them.
 */
export const openStages = () =>
  STAGES.map((stage) => ({ stage, decision: null, by: null, by_id: null, at: null, override_reason: null }));

const written = (value: unknown) => (value === null || value === undefined ? null : String(value));
/**
 * Values that differ as text may still be equal as numbers, so '2.000' and 2 count as the same.
 * Null is kept out of that test because Number(null) is 0 and would equal a real zero.
 */
const isSame = (a: unknown, b: unknown) =>
  written(a) === written(b) || (a !== null && b !== null && a !== '' && b !== '' && Number(a) === Number(b));

/** A new draft of a recipe, with its routing. */
export function newVersion({ boms, routings }: Company['tables'], bom: Row, id: string = crypto.randomUUID()): Row {
  // Looks at all versions under the same number, so copying version 1 of three gives version 4,
  // not a second version 2.
  const versions = boms.filter((one) => one.bom_no === bom.bom_no).map((one) => one.version);
  // The deep copy keeps the lines apart: changing the draft leaves the recipe in use untouched.
  // The draft does not become the default until apply runs.
  const next = {
    ...structuredClone(bom),
    ...{ id, version: Math.max(...versions) + 1, status: 'draft', is_default: false, created_at: now() },
  };
  boms.unshift(next);
  // The routing hangs on the id of one version, so it needs its own copy; a recipe without a
  // routing gets none.
  const routing = routings.find((one) => one.bom_id === bom.id);
  if (routing) routings.unshift({ ...structuredClone(routing), id: crypto.randomUUID(), bom_id: id });
  return next;
}

/** Orders to change a recipe that is in use. */
export function changeOrders({ app, tables }: Company) {
  const { boms, ecos, products, workCenters } = tables;
  const nameOf = (id: string | null) => products.find((one) => one.id === id)?.name_az ?? null;
  const label = (bom?: Row) => (bom ? `${bom.bom_no} v${bom.version}` : null);

  const changes = (fields: string[], a: Row, b: Row) =>
    fields
      .filter((field) => !isSame(a[field], b[field]))
      .map((field) => ({ field, old: written(a[field]), new: written(b[field]) }));

  function compareLines(a: Row, b: Row) {
    // Lines are matched by component, not by position, so moving a line is no change. Lines
    // without a product fall back to their note, then to their type.
    const keyOf = (line: Row) => line.component_product_id ?? line.notes ?? line.component_type;
    const found = (bom: Row, key: string): Row | undefined => bom.lines.find((line: Row) => keyOf(line) === key);
    const keys = [...new Set<string>([...a.lines, ...b.lines].map(keyOf))];
    return keys.flatMap((key) => {
      const [old, line] = [found(a, key), found(b, key)];
      const own = old && line ? changes(LINE_FIELDS, old, line) : [];
      if (old && line && !isSame(old.substitute_product_id, line.substitute_product_id)) {
        own.push({
          field: 'substitute',
          old: nameOf(old.substitute_product_id),
          new: nameOf(line.substitute_product_id),
        });
      }
      // Lines without a difference are left out, unlike equal operations, which compareOperations
      // returns with an empty list of changes.
      if (old && line && own.length === 0) return [];
      return {
        name: nameOf(key) ?? key,
        kind: old && line ? 'changed' : line ? 'added' : 'removed',
        old: old?.qty ?? null,
        new: line?.qty ?? null,
        uom: (line ?? old)?.uom ?? null,
        old_uom: old && line && old.uom !== line.uom ? old.uom : null,
        changes: own,
      };
    });
  }
  function compareOperations(a: Row, b: Row) {
    const [old, fresh] = [a, b].map((bom): Row[] => {
      const steps: Row[] = routingFor(tables, bom)?.operations ?? [];
      // The result of workOf is read by the same index as the steps, so both must keep the same
      // order.
      const { steps: work } = workOf(tables, steps, Number(bom.output_qty));
      return steps.map((step, i) => ({ ...step, total: dec(work[i].minutes, 1) }));
    });
    return [...new Set([...old, ...fresh].map((step) => step.seq))]
      .sort((x, y) => x - y)
      .map((seq) => {
        const [was, is] = [old, fresh].map((steps) => steps.find((step) => step.seq === seq));
        const own = was && is ? changes(OPERATION_FIELDS, was, is) : [];
        const center = (step: Row) => workCenters.find((one) => one.id === step.work_center_id)?.name ?? null;
        if (was && is && center(was) !== center(is))
          own.push({ field: 'work_center', old: center(was), new: center(is) });
        return {
          seq,
          name: (is ?? was)?.name,
          old_min: was?.total ?? null,
          new_min: is?.total ?? null,
          kind: was && is ? 'changed' : is ? 'added' : 'removed',
          changes: own,
        };
      });
  }

  const apply = (eco: Row) => {
    // The old version is archived before the new one is made the default and activated. The check
    // for the same recipe keeps a version from being archived just before its own activation.
    const [old, next] = [eco.bom_id, eco.new_bom_id].map((id) => boms.find((one) => one.id === id));
    if (old && old !== next) old.status = 'archived';
    if (next) {
      next.is_default = true;
      activate(tables, next);
    }
    Object.assign(eco, { status: 'applied', applied_at: now() });
  };
  /** An approved change takes effect by itself on its day. */
  const due = (eco: Row) => {
    if (eco.status === 'approved' && (eco.effective_date ?? '') <= day()) apply(eco);
    return eco;
  };
  const row = (eco: Row) => {
    const [old, next] = [eco.bom_id, eco.new_bom_id].map((id) => boms.find((one) => one.id === id));
    return {
      ...eco,
      bom_label: label(old),
      new_bom_label: label(next),
      new_bom_status: next?.status ?? null,
      product_name: nameOf((next ?? old)?.product_id),
    };
  };
  const shown = (eco: Row) => {
    const [a, b] = [eco.bom_id, eco.new_bom_id].map((id) => boms.find((one) => one.id === id));
    const version = (bom: Row) => ({
      label: label(bom),
      unit_cost: dec(materialCost(tables, bom), 4),
      full_unit_cost: treeOf(tables, bom).unit_cost,
    });
    return {
      ...row(eco),
      compare:
        a && b
          ? { a: version(a), b: version(b), lines: compareLines(a, b), operations: compareOperations(a, b) }
          : null,
    };
  };
  const one = (c: Ctx) =>
    due(ecos.find((eco) => eco.id === c.req.param('id')) ?? refuse(404, 'eco_not_found', 'Sorğu tapılmadı.'));

  app.get('/manufacturing/ecos', (c) => {
    sees(c);
    const bom = c.req.query('bom_id');
    // Matches requests that start from the recipe as well as those that created it. The filter
    // runs first, so requests outside the list are not applied here.
    return c.json(ecos.filter((eco) => !bom || [eco.bom_id, eco.new_bom_id].includes(bom)).map((eco) => row(due(eco))));
  });
  app.get('/manufacturing/ecos/:id', (c) => c.json((sees(c), shown(one(c)))));
  app.post('/manufacturing/ecos', async (c) => {
    const me = need(c, 'manufacturing.eco', 'bom.create');
    const sent = await body(c);
    const bom = boms.find((row) => row.id === sent.bom_id) ?? refuse(404, 'bom_not_found', 'Resept tapılmadı.');
    // The draft version is created together with the request, after the recipe has been found, so
    // an unknown recipe leaves nothing behind.
    const eco: Row = {
      id: crypto.randomUUID(),
      eco_no: numberAfter(ecos, 'eco_no', 'DS'),
      ...{ bom_id: bom.id, title: sent.title, reason: sent.reason ?? null },
      requested_by_name: sent.requested_by_name || me.name,
      effective_date: sent.effective_date ?? null,
      new_bom_id: newVersion(tables, bom).id,
      ...{ status: 'draft', approvals: openStages(), applied_at: null },
      ...{ created_at: now(), created_by: me.id },
    };
    ecos.unshift(eco);
    return c.json(shown(eco), 201);
  });

  /** Nobody approves what he has asked for, nor both stages; the owner may, and says why. */
  const mayDecide = (eco: Row, me: Person, reason: string | null) => {
    // Having made the request is tested first, so that code wins when both apply. The refusal
    // carries can_override, which is true for an owner who gave no reason.
    const code =
      (eco.created_by === me.id && 'self_approval') ||
      (eco.approvals.some((stage: Row) => stage.by_id === me.id) && 'duplicate_approver');
    const can_override = me.role === 'owner';
    if (code && !(can_override && reason)) refuse(409, code, 'Başqa istifadəçi təsdiqləməlidir.', { can_override });
    return Boolean(code);
  };
  app.post('/manufacturing/ecos/:id/:action{submit|approve|reject|apply}', async (c) => {
    const me = need(c, 'manufacturing.eco', 'bom.approve');
    // Loading the request may already apply it when its day has come; a following apply is then
    // refused, because the status is no longer approved.
    const [eco, { stage: name, override_reason }] = [one(c), await body(c)];
    const must = (...statuses: string[]) => {
      if (!statuses.includes(eco.status)) refuse(409, 'bad_status', 'Bu addım mümkün deyil.');
    };
    const action = c.req.param('action');
    if (action === 'submit') {
      // A rejected request can be submitted again. Its stages start empty, so earlier decisions do
      // not count any more.
      must('draft', 'rejected');
      Object.assign(eco, { status: 'pending', approvals: openStages() });
    } else if (action === 'apply') {
      must('approved');
      apply(eco);
    } else {
      must('pending');
      const stage = eco.approvals.find((row: Row) => row.stage === name) ?? refuse(422, 'bad_stage', 'Mərhələ yoxdur.');
      if (stage.decision) refuse(409, 'stage_decided', 'Qərar artıq verilib.');
      // Has to run before the stage is filled in, or the user's own id would be found there as a
      // duplicate. Rejecting needs no such check.
      const overrides = action === 'approve' && mayDecide(eco, me, override_reason);
      Object.assign(stage, {
        decision: action === 'approve' ? 'approved' : 'rejected',
        ...{ by: me.name, by_id: me.id, at: now() },
        override_reason: overrides ? override_reason : null,
      });
      // One rejection ends the round, while approval needs every stage. The stages may be decided
      // in either order.
      if (action === 'reject') eco.status = 'rejected';
      else if (eco.approvals.every((row: Row) => row.decision === 'approved')) eco.status = 'approved';
      // If the effective date has been reached, the last approval applies the change at once, and
      // the answer already shows it.
      due(eco);
    }
    return c.json(shown(eco));
  });
}
