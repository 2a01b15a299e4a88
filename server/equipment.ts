/** Things for the kitchen and for sport that the emoji set lacks, drawn in its manner on 32 by 32. */
export const EQUIPMENT: Record<string, string> = {
  'skipping-rope': `<path d="M8.5 14C1.5 21 6 29 16 29s14.5-8 7.5-15" fill="none" stroke="#00a6ed" stroke-width="1.9" stroke-linecap="round"/>
    <g transform="rotate(24 8.5 14)"><rect x="6.2" y="2.5" width="4.8" height="12.5" rx="2.4" fill="#f8312f"/><path d="M6.2 6h4.8m-4.8 2.6h4.8m-4.8 2.6h4.8" stroke="#ca0b4a" stroke-width=".9"/></g>
    <g transform="rotate(-24 23.5 14)"><rect x="21" y="2.5" width="4.8" height="12.5" rx="2.4" fill="#f8312f"/><rect x="21.9" y="5" width="3" height="4.2" rx=".7" fill="#173b35"/><path d="M22.7 7.1h1.4" stroke="#7ff0c8" stroke-width="1"/></g>`,
  'foam-roller': `<g transform="rotate(-14 16 17)"><path d="M7 9h18c3 0 5 3.4 5 8s-2 8-5 8H7z" fill="#00a6ed"/>
    ${[12.5, 17, 21.5]
      .flatMap(x =>
        [10, 14, 18, 22].map(y => `<rect x="${x}" y="${y}" width="3.3" height="2.4" rx="1" fill="#62ccf8"/>`),
      )
      .join('')}
    <ellipse cx="7" cy="17" rx="5" ry="8" fill="#0074ba"/><ellipse cx="7" cy="17" rx="2.6" ry="4.4" fill="#d3effc"/></g>`,
  'kitchen-scale': `<path d="M4 18h24l2 8a2 2 0 0 1-2 2.5H4A2 2 0 0 1 2 26z" fill="#c8d5dd"/><rect x="10" y="21.5" width="12" height="4.6" rx="1.2" fill="#173b35"/>
    <path d="M12 23.8h2m1.2 0h2m1.2 0h1.4" stroke="#7ff0c8" stroke-width="1.4"/>
    <ellipse cx="16" cy="17.6" rx="13.5" ry="3.4" fill="#9fb1be"/><ellipse cx="16" cy="16.6" rx="13.5" ry="3.4" fill="#f4f8fa"/>
    <path d="M16 4.5c2.8 0 5 4.2 5 7.4a5 5 0 0 1-10 0c0-3.2 2.2-7.4 5-7.4z" fill="#f2b27c"/><path d="M14 8.2c-.8 1-1.3 2.2-1.3 3.3" fill="none" stroke="#ffdcbd" stroke-width="1" stroke-linecap="round"/>`,
  dumbbell: `<g transform="rotate(-24 16 16)"><rect x="8" y="14.2" width="16" height="3.6" fill="#b9c8d2"/><path d="M12.5 14.2v3.6m2.3-3.6v3.6m2.4-3.6v3.6m2.3-3.6v3.6" stroke="#8fa1ae" stroke-width=".8"/>
    <rect x="1.5" y="11" width="4.5" height="10" rx="1.8" fill="#06503f"/><rect x="5" y="7.5" width="6" height="17" rx="2.2" fill="#16a07b"/><rect x="26" y="11" width="4.5" height="10" rx="1.8" fill="#06503f"/><rect x="21" y="7.5" width="6" height="17" rx="2.2" fill="#16a07b"/>
    <path d="M7 10.5v7m16-7v7" stroke="#8fe0c6" stroke-width="1" stroke-linecap="round"/></g>`,
  'oil-spray': `<path d="M12 12h8c2.5 1.3 3.8 3 3.8 5.6V27a2.5 2.5 0 0 1-2.5 2.5H10.7A2.5 2.5 0 0 1 8.2 27v-9.4c0-2.6 1.3-4.3 3.8-5.6z" fill="#d3effc"/>
    <path d="M8.2 18.5h15.6V27a2.5 2.5 0 0 1-2.5 2.5H10.7A2.5 2.5 0 0 1 8.2 27z" fill="#fcc02e"/><path d="M20.5 18.5h3.3V27a2.5 2.5 0 0 1-2.5 2.5h-.8z" fill="#e8a531"/>
    <rect x="11.5" y="9.3" width="9" height="3" rx=".8" fill="#8fa1ae"/><path d="M12.5 3.5h6a3 3 0 0 1 3 3v2.8h-9z" fill="#3f5263"/><rect x="9.8" y="4.7" width="3.4" height="2" rx=".6" fill="#8fa1ae"/>
    <path d="M7.6 5.7h.1M5.6 4.2h.1M5.6 7.2h.1M3.4 5.7h.1M3.2 2.9h.1M3.2 8.5h.1" stroke="#e8a531" stroke-width="1.3" stroke-linecap="round"/><path d="M11 20.5v5.5" stroke="#ffe7a6" stroke-width="1.2" stroke-linecap="round"/>`,
  'yoga-mat': `<path d="M8 10h19c2.4 0 4 3.5 4 8s-1.6 8.5-4 8.5H8z" fill="#8d65c5"/><path d="M14 10h2.4v16.5H14zm8 0h2.4v16.5H22z" fill="#fcc02e"/>
    <circle cx="8.5" cy="18.3" r="8.2" fill="#b596e5"/><path d="M8.5 18.3a1.5 1.5 0 0 1 2.8.7 3.2 3.2 0 0 1-6.2.3 4.8 4.8 0 0 1 8.7-3.4 6.2 6.2 0 0 1-.8 8" fill="none" stroke="#6d4aa2" stroke-width="1.2" stroke-linecap="round"/>`,
  'exercise-bands': `<g fill="none" stroke-width="3"><rect x="2.5" y="12" width="27" height="9" rx="4.5" stroke="#f8312f" transform="rotate(-34 16 16.5)"/>
    <rect x="2.5" y="12" width="27" height="9" rx="4.5" stroke="#fcc02e" transform="rotate(34 16 16.5)"/><rect x="2.5" y="12" width="27" height="9" rx="4.5" stroke="#16a07b"/></g>`,
  'stick-packs': [
    [-17, '#5cc9a0', '#16a07b'],
    [17, '#5cc9a0', '#16a07b'],
    [0, '#8fe0c6', '#0b7a5d'],
  ]
    .map(
      ([
        turn,
        light,
        deep,
      ]) => `<g transform="rotate(${turn} 16 34)"><rect x="12.5" y="3.5" width="7" height="25" rx=".8" fill="${light}"/>
      <path d="M12.5 5.3h7m-7 21.4h7" stroke="${deep}" stroke-width=".8" stroke-dasharray=".9 .6"/><rect x="12.5" y="10" width="7" height="11" fill="#fff"/><path d="M16 18.8c-2.6-2-1.8-5 .9-6.3 1.5 2.7 1.3 5-.9 6.3z" fill="${deep}"/></g>`,
    )
    .join(''),
  'walking-pad': `<path d="M25 21 22.5 5.5h-5" fill="none" stroke="#8fa1ae" stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round"/><rect x="13.5" y="3.5" width="8" height="4" rx="1.3" fill="#173b35"/><path d="M15.3 5.5h1.4m1.2 0h1.4" stroke="#7ff0c8" stroke-width="1.2"/>
    <path d="M1.5 26 7 19h20.5l3 7z" fill="#c8d5dd"/><path d="M1.5 26h29v1.8a1.2 1.2 0 0 1-1.2 1.2H2.7a1.2 1.2 0 0 1-1.2-1.2z" fill="#8fa1ae"/><path d="M5.5 25 9 20.2h15.5l2 4.8z" fill="#3f5263"/><path d="m12.5 20.2-2.3 4.8m7-4.8-.7 4.8m5-4.8 1 4.8" stroke="#566b7d" stroke-width=".7"/>`,
  'measuring-cup': `<path d="M8 9h16l-1.8 19a2.2 2.2 0 0 1-2.2 2h-8a2.2 2.2 0 0 1-2.2-2z" fill="#fff" opacity=".85"/><path d="M8.6 15h14.8l-1.2 13a2.2 2.2 0 0 1-2.2 2h-8a2.2 2.2 0 0 1-2.2-2z" fill="#7cc9f5"/>
    <path d="M8 9h16l-1.8 19a2.2 2.2 0 0 1-2.2 2h-8a2.2 2.2 0 0 1-2.2-2z" fill="none" stroke="#8fa1ae" stroke-width=".8"/>
    <path d="M15.5 12.5h5m-3 2.6h3m-5 2.6h5m-3 2.6h3m-5 2.6h5m-3 2.6h3" stroke="#173b35" stroke-width=".9" stroke-linecap="round"/>
    <path d="M11 13l1 12.5" stroke="#fff" stroke-width="1.1" stroke-linecap="round"/>
    <rect x="6.5" y="5.6" width="19" height="4" rx="1.4" fill="#16a07b"/><path d="M12 5.6a4 3.6 0 0 1 8 0z" fill="#0b7a5d"/>`,
  'body-tape': `<path d="M11 19.5h18.5v6H11z" fill="#fff3cf"/><path d="M29 18.5h1.6v8H29z" fill="#3f5263"/>
    <path d="M17 19.5v2m2.4-2v3m2.4-3v2m2.4-2v3m2.4-3v2" stroke="#b07a12" stroke-width=".9"/>
    <circle cx="11.5" cy="16" r="10" fill="#e8a531"/><circle cx="11.5" cy="15.4" r="9.6" fill="#fcc94b"/><circle cx="11.5" cy="15.4" r="5.2" fill="#fff"/><circle cx="11.5" cy="15.4" r="2.6" fill="#16a07b"/>`,
}
