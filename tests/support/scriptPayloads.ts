/** HTML that calls `attacked` with its element wherever it is shown unguarded. */

export const picture = '<img src=x onerror=attacked(this)>';

/** What runs by itself as soon as a page shows it. */
export const attacks = [
  picture,
  '<details open ontoggle=attacked(this)></details>',
  '<b style="animation: orvu-turn 1s" onanimationstart=attacked(this)>b</b>',
  '<svg><animate onbegin=attacked(this) attributeName=x dur=1s></svg>',
  '<iframe srcdoc="<script>parent.attacked(frameElement)</script>"></iframe>',
];

/** What runs when somebody has tried to make it harmless. */
export const disguised = [
  `<form>${picture}<input name=firstChild></form>`,
  `<math><mtext><table><mglyph><style><!--</style><img title="--&gt;${picture.replace('<', '&lt;')}">`,
];
