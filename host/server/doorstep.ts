/** What a browser is shown at an address without the key. If it has been here before, it knows the key, and goes on there. */
export const doorstep = `<!doctype html>
<meta charset="utf-8">
<title>Vault</title>
<body>The address of the preview holds a key. Open it as it stands in the terminal.
<script>
const [, first = '', ...others] = location.pathname.split('/');
const key = localStorage.getItem('orvu-preview-key');
// An address may hold a key that counts no more.
const path = /^[\\da-f]{32}$/.test(first) ? others : [first, ...others];
if (key && key !== first) location.replace('/' + [key, ...path].join('/') + location.search);
</script>
`;
