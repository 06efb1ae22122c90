/**
 * Builds SVG markup as plain strings: a car filled with the paint of its colour, and one fixed
 * drawing of a licence. The colour is looked up in this table exactly as spelled, so 'Qara' gives
 * '#2B2D33', while 'qara', an unlisted name, null or undefined falls to the grey '#8C93A0'. The
 * text needs the type image/svg+xml when it is sent, as the file route of the cars does for a file
 * that holds no data.
 */
const PAINT: Record<string, string> = {
  Ağ: '#F4F4F2',
  Qara: '#2B2D33',
  Gümüşü: '#B9BEC6',
  Qırmızı: '#B3262E',
  Mavi: '#2E5AA8',
  Boz: '#7C828C',
};

/** A car of this colour in front of a wall. */
export const carPicture = (colour?: string | null) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 260" width="800" height="520">
<rect width="400" height="260" fill="#DCE3EA"/><rect y="186" width="400" height="74" fill="#A9B0B8"/>
<path d="M38 186v-34q2-16 20-19l58-8 44-35q8-6 20-6h74q13 0 22 9l33 34 38 8q18 4 18 22v29z"
 fill="${PAINT[colour ?? ''] ?? '#8C93A0'}" stroke="#4A4F58" stroke-width="2"/>
<path d="M136 124l36-28q4-3 10-3h26v31zm84-31h30q8 0 14 6l25 25h-69z" fill="#56697C"/>
<g fill="#22252B"><circle cx="108" cy="188" r="27"/><circle cx="296" cy="188" r="27"/></g>
<g fill="#C9CED6"><circle cx="108" cy="188" r="14"/><circle cx="296" cy="188" r="14"/></g></svg>`;

/** A driving licence as it is photographed. */
export const LICENCE = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 260" width="800" height="520">
<rect width="400" height="260" fill="#8B7560"/><rect x="28" y="22" width="344" height="216" rx="14" fill="#F3D9DE"/>
<rect x="48" y="70" width="92" height="118" fill="#C6CCD4"/><circle cx="94" cy="112" r="22" fill="#6E7782"/>
<path d="M58 188q4-44 36-44t36 44z" fill="#6E7782"/>
<g fill="#5B6470"><rect x="48" y="40" width="180" height="14"/><rect x="160" y="76" width="150" height="10"/>
<rect x="160" y="100" width="120" height="10"/><rect x="160" y="124" width="170" height="10"/>
<rect x="160" y="148" width="90" height="10"/></g></svg>`;
