import type { HomeModule } from '@/core/features';
import type { IconName } from '@/ui/icon';
import { colors } from '@/ui/theme';

export type ModuleVisual = { glyph: IconName; tint: string; wash: string };

const v = (glyph: IconName, tint: string, wash: string): ModuleVisual => ({ glyph, tint, wash });

const BY_CODE: Record<string, ModuleVisual> = {
  crm: v('handshake-outline', '#4F46E5', '#E9E8FC'),
  order_control: v('calendar-clock', '#DC2626', '#FDE7E7'),
};

const BY_ICON: Record<string, ModuleVisual> = {
  'cash-register': v('cash-register', '#5B3FE5', '#EDE9FD'),
  truck: v('truck-outline', '#E0348B', '#FDE8F2'),
  boxes: v('package-variant-closed', '#1F9D55', '#E3F6EC'),
  users: v('account-group-outline', '#2563EB', '#E4EDFE'),
  receipt: v('receipt', '#7C3AED', '#F0E9FE'),
  cart: v('cart-outline', '#0891B2', '#E0F4F8'),
  wallet: v('wallet-outline', '#EA8C00', '#FDF0DC'),
  'id-badge': v('badge-account-horizontal-outline', '#DB2777', '#FCE7F1'),
  settings: v('cog-outline', '#6B6B7B', '#EEEDEA'),
  store: v('storefront-outline', '#1F9D55', '#E3F6EC'),
  chart: v('chart-box-outline', '#0E7490', '#DDF2F7'),
  bike: v('moped-outline', '#EA580C', '#FDEBDF'),
  car: v('car-outline', '#0F766E', '#DDF3EF'),
  'folder-kanban': v('folder-clock-outline', '#0369A1', '#E0EFF8'),
  wrench: v('wrench-outline', '#B45309', '#FBEEDC'),
  factory: v('factory', '#475569', '#E8ECF1'),
  utensils: v('silverware-fork-knife', '#C2410C', '#FCE9DE'),
  'credit-card': v('credit-card-clock-outline', '#9333EA', '#F3E8FE'),
  repeat: v('calendar-sync-outline', '#0D9488', '#DDF4F1'),
};

const OTHER = v('view-grid-outline', colors.steel, colors.mist);

export const moduleVisual = (icon?: string | null, code?: string | null): ModuleVisual =>
  BY_CODE[code ?? ''] ?? BY_ICON[icon ?? ''] ?? OTHER;

const ACTIVITY: Record<string, IconName> = {
  sale: 'receipt',
  sale_return: 'undo-variant',
  sales_order: 'clipboard-text-outline',
  payment: 'cash',
  supplier_payment: 'cash-minus',
  stock_movement: 'swap-vertical',
};

export const activityGlyph = (type: string): IconName => ACTIVITY[type] ?? 'circle-small';

const ORDER_CONTROL: HomeModule = {
  code: 'order_control',
  name_key: 'mobile.oc.title',
  desc_key: 'mobile.oc.home_desc',
  icon: 'calendar-clock',
  route: '/order-control',
  order: 0,
};

/** The cards of the home: the server's workspaces in their order, with order control after the one it belongs to. */
export function homeCards(modules: readonly HomeModule[], orderControl: boolean): HomeModule[] {
  const hasCrm = modules.some((m) => m.code === 'crm');
  const cards = modules.filter((m) => !(hasCrm && m.code === 'customers'));
  if (!orderControl || cards.length === 0) return cards;
  const owner = cards.findIndex((m) => m.code === 'field' || m.code === 'manager');
  cards.splice(Math.max(owner, 0) + 1, 0, ORDER_CONTROL);
  return cards;
}

export const COMPACT_FROM = 7; // cards; from here on they are drawn small and can be searched
