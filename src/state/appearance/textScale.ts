const probeText = 'mmmmmmmmmm';
const probeFont = '100px monospace';

/** How much the web view enlarges text, by the setting of the phone. A canvas is left out of that. */
function measureTextScale(): number {
  const probe = document.createElement('span');
  probe.textContent = probeText;
  probe.style.cssText = `position: absolute; visibility: hidden; white-space: pre; font: ${probeFont}`;
  document.body.append(probe);
  const { width } = probe.getBoundingClientRect();
  probe.remove();
  const context = document.createElement('canvas').getContext('2d');
  if (!context) return 1;
  context.font = probeFont;
  return width / context.measureText(probeText).width;
}

/** Called once by the start-up list: rows of a fixed height grow with their text. */
export function startTextScale(): void {
  const scale = measureTextScale();
  // Below a twentieth it is rounding.
  if (scale > 1.05) document.documentElement.style.setProperty('--orvu-text-scale', scale.toFixed(2));
}
