/** As the server spells them, in the order in which they are offered. */
export const BAKU_DISTRICTS = [
  'Binəqədi',
  'Qaradağ',
  'Xəzər',
  'Yasamal',
  'Nərimanov',
  'Nəsimi',
  'Nizami',
  'Pirallahı',
  'Sabunçu',
  'Səbail',
  'Suraxanı',
  'Xətai',
] as const;
