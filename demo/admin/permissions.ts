import az from '../../src/i18n/az/rbac.json';
import type { Person } from '../people';

const MODULES: [module: string, prefixes: string][] = [
  ['pos', 'pos'],
  ['sales', 'sales sales_orders credit eqf delivery wholesale courier field'],
  ['customers', 'customers consignment exp_pay order_control'],
  ['inventory', 'catalog stock inventory cost scale'],
  ['purchasing', 'po vendors'],
  ['hr', 'hr payroll'],
  ['finance', 'cash ar ap payment expense backdate fx finance'],
  ['accounting', 'accounting'],
  ['reports', 'reports'],
  ['admin', 'admin settings registers'],
  ['fixed_assets', 'fixed_assets'],
];

/** The server's own words for what the app has none for. */
const LABELS: Record<string, string> = {
  ...az.perm,
  'ap.payment.cancel': 'Təchizatçı ödənişini ləğv etmək',
  'ap.payment.edit': 'Təchizatçı ödənişini düzəltmək',
  'ar.due_date.extend': 'Borcun son tarixini uzatmaq',
  'ar.payment.cancel': 'Müştəri ödənişini ləğv etmək',
  'ar.payment.edit': 'Müştəri ödənişini düzəltmək',
  'backdate.cash_entry': 'Keçmiş tarixlə kassa əməliyyatı yazmaq',
  'backdate.customer_payment': 'Keçmiş tarixlə müştəri ödənişi yazmaq',
  'backdate.journal_entry': 'Keçmiş tarixlə jurnal yazılışı etmək',
  'backdate.supplier_payment': 'Keçmiş tarixlə təchizatçı ödənişi yazmaq',
  'consignment.limit.override': 'Depozit limitindən artıq mal yerləşdirmək',
  'consignment.manage': 'Depozit mallarını yerləşdirmək',
  'consignment.opening.correct': 'Depozitin başlanğıc qalığını düzəltmək',
  'consignment.returns.approve': 'Depozit qaytarmalarını təsdiqləmək',
  'consignment.settle': 'Depozit üzrə hesablaşmaq',
  'consignment.settlements.approve': 'Depozit hesablaşmalarını təsdiqləmək',
  'consignment.view': 'Depozit mallarına baxmaq',
  'cost.method.change': 'Maya dəyəri üsulunu dəyişmək',
  'cost.settings': 'Maya dəyəri ayarlarını dəyişmək',
  'cost.standard': 'Standart maya dəyərini təyin etmək',
  'courier.use': 'Kuryer kimi çatdırma etmək',
  'credit.sell': 'Kreditlə satmaq',
  'credit.view_profit': 'Kredit satışının qazancına baxmaq',
  'customers.assign': 'Müştəriləri ekspeditorlara təyin etmək',
  'customers.opening_advance': 'Müştərinin başlanğıc avansını yazmaq',
  'delivery.dispatch': 'Çatdırmaları kuryerlərə bölmək',
  'delivery.reports': 'Çatdırma hesabatlarına baxmaq',
  'eqf.export': 'E-qaimələri ixrac etmək',
  'exp_pay.approve': 'Ekspeditor haqlarını təsdiqləmək',
  'exp_pay.manage': 'Ekspeditor haqqı qaydalarını dəyişmək',
  'exp_pay.view': 'Ekspeditor haqlarına baxmaq',
  'expense.cancel': 'Xərci ləğv etmək',
  'field.use': 'Ekspeditor kimi satış etmək',
  'finance.tax_reports.view': 'Vergi hesabatlarına baxmaq',
  'fx.rate.manage': 'Valyuta məzənnələrini yazmaq',
  'fx.rate.override': 'Sənəddə məzənnəni dəyişmək',
  'fx.report.view': 'Məzənnə fərqi hesabatına baxmaq',
  'fx.revaluation.post': 'Valyuta qalıqlarını yenidən qiymətləndirmək',
  'inventory.writeoff.create': 'Mal silmək',
  'order_control.postpone': 'Sifariş nəzarətini təxirə salmaq',
  'payment.approve': 'Ödənişləri təsdiqləmək',
  'registers.manage': 'Kassa aparatlarını idarə etmək',
  'sales.gift.approve': 'Hədiyyələri təsdiqləmək',
  'sales.order.delete_draft': 'Sifariş qaralamasını silmək',
  'sales.order.edit_pending': 'Təsdiq gözləyən sifarişi dəyişmək',
  'sales.price_override': 'Sifarişdə qiyməti dəyişmək',
  'sales_orders.approve': 'Satış sifarişini təsdiqləmək',
  'sales_orders.handover.reset': 'Sifarişin təhvilini geri almaq',
  'scale.read': 'Tərəzilərə baxmaq',
  'settings.write': 'API açarları və ehtiyat nüsxə',
  'wholesale.upload': 'Topdan sifarişləri yükləmək',
};

/** All that somebody of the company may do, and what the app has words for. */
export function makeCatalog(people: Person[]) {
  const codes = [...new Set([...Object.keys(LABELS), ...people.flatMap(({ perms }) => perms)])].sort();
  return MODULES.map(([module, prefixes]) => ({
    module,
    permissions: codes
      .filter((code) => prefixes.split(' ').includes(code.split('.')[0]))
      .map((code) => ({ code, label: LABELS[code] ?? code })),
  }));
}
