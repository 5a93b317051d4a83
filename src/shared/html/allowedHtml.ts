const words = (text: string): ReadonlySet<string> => new Set(text.trim().split(/\s+/));

/** What may stand in cleaned HTML. All names are in lower case here, those of drawings too. */
export const allowedElements = {
  html: words(`
    a abbr address article aside audio b bdi bdo big blockquote br button caption center cite code col colgroup data dd
    del details dfn div dl dt em fieldset figcaption figure font footer form h1 h2 h3 h4 h5 h6 header hgroup hr i img
    input ins kbd label legend li main mark menu meter nav ol optgroup option output p picture pre progress q rp rt ruby
    s samp search section select small source span strike strong sub summary sup table tbody td textarea tfoot th thead
    time tr track tt u ul var video wbr`),
  svg: words(`
    a circle clippath defs desc ellipse feblend fecolormatrix fecomposite fedropshadow feflood fegaussianblur femerge
    femergenode feoffset filter foreignobject g image line lineargradient marker mask path pattern polygon polyline
    radialgradient rect stop style svg switch symbol text textpath title tspan`),
};

/** Elements that go with all they hold. Of any other that is not allowed, the content stays. */
export const droppedElements = words(`
  animate animatemotion animatetransform applet base embed frame frameset head iframe link meta noembed
  noframes noscript object param script set style template title`);

/** Attributes of any element, besides `data-…` and `aria-…`. */
export const commonAttributes = words('class dir hidden id lang role style tabindex title');

export const elementAttributes = {
  html: words(`
    action align alt autocomplete checked color cols colspan controls datetime disabled face for gap headers height high
    href kind label limit loading loop low max maxlength media method min minlength multiple muted name open optimum
    pattern placeholder playsinline poster preload readonly required reversed rows rowspan scope selected size span src
    srclang start step summary type valign value width wrap`),
  svg: words(`
    alignment-baseline baseline-shift clip-path clip-rule clippathunits color color-interpolation-filters cursor cx cy d display
    dominant-baseline dx dy fill fill-opacity fill-rule filter filterunits flood-color flood-opacity font-family font-size
    font-style font-variant font-weight fx fy gradienttransform gradientunits height href in in2 k1 k2 k3 k4 lengthadjust
    letter-spacing marker-end marker-mid marker-start markerheight markerunits markerwidth mask maskcontentunits maskunits
    mode offset opacity operator orient overflow paint-order pathlength patterncontentunits patterntransform patternunits
    points preserveaspectratio primitiveunits r refx refy result rotate rx ry shape-rendering spreadmethod startoffset
    stddeviation stop-color stop-opacity stroke stroke-dasharray stroke-dashoffset stroke-linecap stroke-linejoin
    stroke-miterlimit stroke-opacity stroke-width text-anchor text-decoration text-rendering textlength transform
    transform-origin type values vector-effect version viewbox visibility width word-spacing writing-mode x x1 x2
    xlink:href xml:space xmlns xmlns:xlink y y1 y2`),
};

/** The kinds of field that a form in a page may have: none that asks for a password or a file. */
export const inputTypes = words(`
  button checkbox color date datetime-local email hidden month number radio range reset search submit tel text time url
  week`);
