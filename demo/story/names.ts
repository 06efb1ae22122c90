// Names that the story of the company is told with.

export const DISTRICTS: [string, number, number][] = [
  ['Binəqədi', 40.452, 49.822],
  ['Qaradağ', 40.317, 49.62],
  ['Xəzər', 40.412, 50.131],
  ['Yasamal', 40.385, 49.812],
  ['Nərimanov', 40.403, 49.871],
  ['Nəsimi', 40.383, 49.841],
  ['Nizami', 40.401, 49.945],
  ['Pirallahı', 40.471, 50.325],
  ['Sabunçu', 40.443, 49.948],
  ['Səbail', 40.361, 49.834],
  ['Suraxanı', 40.414, 50.005],
  ['Xətai', 40.383, 49.879],
];
export const STREETS =
  'Nizami küç.,Şərifzadə küç.,Azadlıq pr.,Xocalı pr.,Zığ şossesi,Sülh küç.,Çinarlı küç.,Dənizçilər küç.,Üzeyir Hacıbəyli küç.,Gənclik pr.'.split(
    ',',
  );
/**
 * Thirty names. With the six trades below they make the 180 customers, numbered trade by trade, so
 * adding or moving an entry renumbers those after it.
 */
export const SHOPS =
  'Bərəkət,Ulduz,Gənclik,Xəzri,Araz Yolu,Savalan,Nərgiz,Şəfəq,Dostluq,Firuzə,Qızılgül,Səadət,Turan,Mərcan,Sahil,Lalə,Çıraq,Əsgəran,İnci,Ocaqlı,Üfüq,Yaşıl Həyət,Göy Göl,Şəlalə,Zəfəran,Qoşa Qala,Küknar,Novruz,Ağ Şəhər,Dəmirçi'.split(
    ',',
  );
/**
 * makeCustomers compares these exact texts to choose price lists and opening hours, so a changed
 * spelling must be changed there too.
 */
export const TRADES = ['Market', 'Mini-market', 'Restoranı', 'Ərzaq mağazası', 'Kafesi', 'Supermarket'];
const MEN = 'Vüqar,İlqar,Cavid,Ruslan,Ömər,Əkrəm,Şahin,Tərlan,Zaur,Fərid'.split(',');
const WOMEN = 'Gülnar,Şəbnəm,Ülviyyə,Çinarə,Nərmin,Aytən,Röya,Sevinc,İradə,Könül'.split(',');
const FAMILIES = 'Əliyev,Məmmədov,Həsənov,Quliyev,Hüseynov,Səfərov,Kərimov,Tağıyev,Abbasov,Nəsirov,İsmayılov'.split(
  ',',
);

/** The name of anybody: always the same for a number. */
export function someone(i: number): string {
  // Steps of 7 through 11 families, while given names repeat after 20 numbers, so a full name
  // returns only after 220. Number 3 gives family 21 % 11 = 10 and the second woman: Şəbnəm
  // İsmayılova.
  const family = FAMILIES[(i * 7) % FAMILIES.length];
  return i % 2 ? `${WOMEN[(i >> 1) % WOMEN.length]} ${family}a` : `${MEN[(i >> 1) % MEN.length]} ${family}`;
}
