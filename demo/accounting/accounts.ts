import type { Company } from '../company';
import { find, need, type Row, search, uuid } from '../kit';

// The chart of accounts: code, name, and a star for those that only head others.
const CHART = `
1010 Kassa
1010.1 Nərimanov kassası
1010.2 Nərimanov seyfi
1020 Bank hesabları
1020.1 Dollar hesabı
1025 ƏDV depozit hesabı
1030 Alıcıların borcları
1060 Əvəzləşdirilən ƏDV
1090 Təsisçi ilə hesablaşmalar
1090.1 Təsisçinin götürdükləri
1095 Valyuta qalıqlarının yenidən qiymətləndirilməsi
1097 Malsatanlara verilən avanslar
1110 Əsas vəsaitlər
1120 Əsas vəsaitlərin amortizasiyası
113 Kapital məsrəfləri
2010 Malsatanlara borclar
2050 Alıcılardan alınan avanslar
2060 ƏDV üzrə öhdəlik
2061 Büdcəyə ödənilmiş ƏDV
2062 Mənfəət vergisi üzrə ödənişlər
2070 Təhtəlhesab şəxslərə borclar
201* Ehtiyatlar
201.1 Materiallar
205 Mallar
301 Nizamnamə kapitalı
3030 İlkin qalıqların kapitalı
304 Yenidən qiymətləndirmə ehtiyatı
341 Bölüşdürülməmiş mənfəət
601 Satış gəliri
611.1 Məzənnə gəlirləri
611.4 Malların yenidən qiymətləndirilməsi
611.5 Əsas vəsaitlərin satışı
701 Satılan malların maya dəyəri
701.5 Standart qiymətdən kənarlaşmalar
711* Kommersiya xərcləri
711.3 Nəqliyyat xərcləri
711.7 Təqdimat xərcləri
721* İnzibati xərclər
721.1 Əməkhaqqı xərcləri
721.2 İcarə xərcləri
721.4 Ofis xərcləri
721.5 Amortizasiya xərcləri
721.6 Təmir xərcləri
721.9 Digər inzibati xərclər
731.1 Məzənnə zərərləri
731.2 Mal itkiləri
731.3 Əsas vəsaitlərin silinməsi`;

const TYPES: Record<string, string> = { 1: 'asset', 2: 'asset', 3: 'equity', 6: 'revenue', 7: 'expense' };
const typeOf = (code: string) => (/^20\d\d/.test(code) ? 'liability' : TYPES[code[0]]);

/** Accounts that documents post to: an entry by hand needs a reason there, and a second person. */
const CONTROLS = ['1030', '205', '2010'];
const DIMENSIONS: [code: string, name: string, kind: string, values: string[] | null][] = [
  ['counterparty', 'Kontragent', 'custom', null],
  ['cost_center', 'Xərc mərkəzi', 'cost_center', null],
  ['project', 'Layihə', 'project', ['Yeni anbar', 'Sayt']],
  ['expense_item', 'Xərc maddəsi', 'custom', ['Kommunal', 'Rabitə', 'Ləvazimat']],
];
const typeId = (code: string) => uuid(`dimension ${code}`);
/** What the lines on an account are analysed by. */
const slotsOf = (code: string) => {
  const of = code.startsWith('721') ? 'expense_item' : ['1030', '2010'].includes(code) ? 'counterparty' : null;
  const name = DIMENSIONS.find(([one]) => one === of)?.[1];
  const slot = { dimension_type_id: typeId(of ?? ''), dimension_name: name, required: true, turnover_only: false };
  return of ? [slot] : [];
};

export const accountId = (code: string) => uuid(`account ${code}`);

export function accounts({ app, tables }: Company) {
  tables.accounts = CHART.trim()
    .split('\n')
    .map((line): Row => {
      const [, code, star, name] = /^([\d.]+)(\*?) (.+)$/.exec(line) as RegExpExecArray;
      const state = { is_group: star !== '', active: true, blocked: false };
      const rules = { manual_posting: !CONTROLS.includes(code), dimensions: slotsOf(code) };
      return { id: accountId(code), code, name, type: typeOf(code), ...state, ...rules };
    });
  app.get('/accounting/accounts', (c) => {
    need(c, 'accounting.view', 'accounting.post', 'cost.settings', 'cash.write', 'ap.write', 'admin.config');
    const { postable, include_inactive } = c.req.query();
    const rows = tables.accounts.filter((one) => one.active || include_inactive === 'true');
    return c.json(postable === 'true' ? rows.filter((one) => !one.is_group && !one.blocked) : rows);
  });

  tables.costCenters = ['Nərimanov mağazası', 'Yasamal mağazası', 'Çatdırılma', 'Ofis'].map((label, i) => ({
    id: uuid(`cost centre ${i}`),
    code: `M${i + 1}`,
    label,
  }));
  tables.dimensionTypes = DIMENSIONS.map(([code, name, kind, values]) => ({
    id: typeId(code),
    code,
    name,
    kind,
    system: values === null,
    active: true,
    has_own_values: values !== null,
  }));
  tables.dimensionValues = DIMENSIONS.flatMap(([type, , , values]) =>
    (values ?? []).map((name, i) => ({
      id: uuid(`${type} ${i}`),
      type_id: typeId(type),
      code: String(i + 1),
      name,
      label: name,
      blocked_from: null,
    })),
  );
  app.get('/accounting/dimension-types', (c) => c.json((need(c), tables.dimensionTypes)));
  app.get('/accounting/dimension-types/:id/values', (c) => {
    need(c);
    const { id, code, has_own_values: own } = find(tables.dimensionTypes, c.req.param('id'));
    const { q, limit = '500' } = c.req.query();
    const rows =
      code === 'cost_center'
        ? tables.costCenters
        : code === 'counterparty'
          ? [...tables.customers, ...tables.suppliers].map((one): Row => ({ id: one.id, label: one.name }))
          : tables.dimensionValues.filter((one) => one.type_id === id);
    return c.json(search(rows, q, own ? ['code', 'name'] : ['label']).slice(0, Number(limit)));
  });
}
