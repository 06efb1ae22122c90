import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { joined, NONE, serverQty } from '@/ui/format';
import type { PoAuditEntry } from '../productionOrders';

const AUDIT = 'mobile.mfg2.ord.audit.';
const readable = (code: string) => {
  const words = code.replace(/[_:.-]+/g, ' ').trim();
  return words ? words.charAt(0).toUpperCase() + words.slice(1) : code;
};
/** A name or a code with dots is no key of the catalogue. */
const known = (prefix: string, code: string, fallback: string) =>
  /^\w+$/.test(code) ? codeText(prefix, code, fallback) : fallback;

/** What was done: `status:closed`, or the code of an action. */
export function auditLabel(action: string): string {
  const [, status] = /^status:(.*)$/.exec(action) ?? [];
  if (status === undefined) return known(AUDIT, action, readable(action));
  return i18n.t('mobile.mfg2.ord.audit.status_changed', {
    status: known('mobile.mfg2.postatus.', status, readable(status)),
  });
}

/** Who did it; someone without a name goes by his role. */
export function auditPeople({ actor, actor_role }: PoAuditEntry): string {
  const role = (code: string) => known('mobile.mfg2.ord.role.', code, code);
  return joined(actor ? role(actor) : NONE, actor_role && actor_role !== actor && `(${role(actor_role)})`);
}

type Meta = Record<string, any>;
const there = (value: unknown) => value !== undefined && value !== null && value !== '';
const after = (label: string, value: unknown) => there(value) && `${label} ${value}`;
const quantity = (label: string, value: unknown) => there(value) && `${label} ${serverQty(value as string)}`;

/** What an entry tells besides, line by line. */
export function auditLines(meta: Meta | null | undefined): string[] {
  if (!meta) return [];
  const { t } = i18n;
  const materials: Meta[] = Array.isArray(meta.materials) ? meta.materials : [];
  const reason = after(t('mobile.mfg2.ord.audit.m_reason'), meta.reason);
  const work = ({ minutes, good, scrap }: Meta) => ({
    good: quantity(t('mobile.mfg2.ord.audit.m_good'), good),
    scrap: quantity(t('mobile.mfg2.ord.audit.m_scrap'), scrap),
    minutes: quantity(t('mobile.mfg2.ord.audit.m_minutes'), minutes),
  });
  const lines = materials.map((line) =>
    [
      `${line.name ?? NONE}:`,
      there(line.planned) && `${t('mobile.mfg2.po.planned')} ${line.planned} →`,
      after(t('mobile.mfg2.po.issued'), line.issued),
      after(t('mobile.mfg2.m1.po.consumed'), line.consumed),
      there(line.variance) && line.variance !== '0.000' && `(${t('mobile.mfg2.m1.po.variance')} ${line.variance})`,
    ]
      .filter(Boolean)
      .join(' '),
  );
  if (there(meta.accepted)) {
    lines.push(
      joined(
        after(t('mobile.mfg2.po.accepted'), meta.accepted),
        after(t('mobile.mfg2.po.rejected'), meta.rejected),
        after(t('mobile.mfg2.po.scrap'), meta.scrap),
      ),
    );
  }
  if (!there(meta.seq)) return reason ? [...lines, reason] : lines;
  const done = work(meta);
  lines.push(
    joined(
      `${meta.seq} ${meta.operation ?? ''}`.trim(),
      done.good,
      Number(meta.scrap) > 0 && done.scrap,
      done.minutes,
      after(t('mobile.mfg2.ord.audit.m_operator'), meta.operator),
      after(t('mobile.mfg2.po.lot'), meta.lot_no),
      reason,
    ),
  );
  if (meta.before && typeof meta.before === 'object') {
    const { minutes, good, scrap } = work(meta.before);
    lines.push(`${t('mobile.mfg2.ord.audit.m_before')}: ${joined(minutes, good, scrap)}`);
  }
  return lines;
}
