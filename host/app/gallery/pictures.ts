/**
 * Turns a small drawn landscape into a data URL. It has to be encoded, since a bare # of a colour
 * would begin the fragment of the URL.
 */
const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 200">
<rect width="300" height="200" fill="#f3cfa8"/><circle cx="205" cy="78" r="22" fill="#fff3d6"/>
<path d="M0 104q60-34 120-8t180-22v126H0z" fill="#d49a80"/><path d="M0 138q90-30 160-6t140-14v82H0z" fill="#a4716c"/>
<path d="M0 172q80-18 170-4t130-8v40H0z" fill="#5f4d58"/></svg>`;

/** A picture for samples that need one. */
export const hills = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
