import type { Company } from '../company';
import { need, type Row, uuid } from '../kit';

// The chart of accounts: code, name, and a star for those that only head others.
const CHART = `
201* Ehtiyatlar
201.1 Materiallar
205 Mallar
221* Pul vəsaitləri
221.1 Kassa
223.1 Bank hesabı
301 Nizamnamə kapitalı
343 İlkin qalıqların kapitalı
601 Satış gəliri
611.4 Malların yenidən qiymətləndirilməsi
701 Satılan malların maya dəyəri
701.5 Standart qiymətdən kənarlaşmalar
711* Kommersiya xərcləri
711.3 Nəqliyyat xərcləri
711.7 Təqdimat xərcləri
721* İnzibati xərclər
721.4 Ofis xərcləri
721.6 Təmir xərcləri
721.9 Digər inzibati xərclər
731.2 Mal itkiləri`;

export const accountId = (code: string) => uuid(`account ${code}`);

export function accounts({ app, tables }: Company) {
  tables.accounts = CHART.trim()
    .split('\n')
    .map((line): Row => {
      const [, code, star, name] = /^([\d.]+)(\*?) (.+)$/.exec(line) as RegExpExecArray;
      return { id: accountId(code), code, name, is_group: star !== '', active: true, blocked: false };
    });
  app.get('/accounting/accounts', (c) => {
    need(c, 'accounting.view', 'cost.settings');
    return c.json(tables.accounts);
  });
}
