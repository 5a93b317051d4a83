/** What a browser is shown at an address without the key. If it has been here before, it knows the key, and goes on there. */
export const doorstep = `<!doctype html>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Vault</title>
<style>
:root { color-scheme: light dark; font: 1.0625rem/1.5 system-ui, sans-serif; }
body { max-width: 30rem; margin: 20vh auto; padding: 0 1.5rem; }
</style>
<body>
<h1>This address has no valid key</h1>
<p>Open the one that stands in the terminal where the preview was started. After that, your bookmarks work again, too.</p>
<script>
const [, first = '', ...others] = location.pathname.split('/');
const key = localStorage.getItem('orvu-preview-key');
// An address may hold a key that counts no more.
const path = /^[\\da-f]{32}$/.test(first) ? others : [first, ...others];
if (key && key !== first) location.replace('/' + [key, ...path].join('/') + location.search);
</script>
`;
