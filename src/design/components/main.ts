// The script of vault pages, rendered notes and published sites. It is built as one function without imports, and runs
// as a classic script and as a module. An element upgrades the markup that it finds: its children are what a reader
// without scripting sees.
import { OrvuChart } from './chart';
import { OrvuCopy } from './copy';
import { OrvuDetails } from './details';
import { OrvuDiagram } from './diagram';
import { OrvuForm } from './form';
import { OrvuGallery } from './gallery';
import { gapKnob, gridKnobs, layout } from './layout';
import { define } from './runtime';
import { OrvuSearch } from './search';
import { OrvuTab, OrvuTabs } from './tabs';
import { OrvuThemeToggle } from './themeToggle';
import { OrvuToc } from './toc';

define('orvu-toc', OrvuToc);
define('orvu-tabs', OrvuTabs);
define('orvu-tab', OrvuTab);
define('orvu-details', OrvuDetails);
define('orvu-copy', OrvuCopy);
define('orvu-theme-toggle', OrvuThemeToggle);
define('orvu-search', OrvuSearch);
define('orvu-gallery', OrvuGallery);
define('orvu-grid', layout(gridKnobs));
define('orvu-stack', layout(gapKnob));
define('orvu-row', layout(gapKnob));
define('orvu-card', layout(gapKnob));
define('orvu-chart', OrvuChart);
define('orvu-diagram', OrvuDiagram);
define('orvu-form', OrvuForm);
