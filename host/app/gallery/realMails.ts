/** The HTML of mails as mail programs, shops and newsletters really send them, with everything that makes them hard to show. */

const sentence = 'We have kept a table for you by the window, and the kitchen closes at ten. ';
/**
 * The sentence ends with a space, so its copies don't run together, and it holds nothing that HTML
 * would need escaped. It has 75 characters: words(4) makes 300, and with the 32 characters of tags
 * around them a quote in longMail comes to 332. 9000 of those are 2,988,000 characters, the three
 * megabytes named there.
 */
const words = (times: number) => sentence.repeat(times);

/** A picture of one colour that is stretched to the given size. */
const picture = (width: number, height: number, more = '') =>
  `<img width="${width}" height="${height}" ${more} src="data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="100%" height="100%" fill="#8aa"/></svg>`,
  )}">`;

/** A square picture of one pixel, as spacers are. */
const spacer = (width: number, height: number) =>
  `<img width="${width}" height="${height}" src="data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7">`;

const wordStyles = `<style><!--
 /* Font Definitions */
 @font-face {font-family:Calibri; panose-1:2 15 5 2 2 2 4 3 2 4;}
 p.MsoNormal, li.MsoNormal, div.MsoNormal {margin:0cm; font-size:11.0pt; font-family:"Calibri",sans-serif;}
 @page WordSection1 {size:612.0pt 792.0pt; margin:72.0pt 72.0pt 72.0pt 72.0pt;}
 div.WordSection1 {page:WordSection1;}
--></style>`;

/**
 * Bare rules without a style element, so that a sample can put them among rules of its own. They
 * need !important to win over colours in style attributes, such as the light background of the
 * card in the newsletter. The last brace closes the media query: without it, the rules that follow
 * in the newsletter would hold in dark windows only.
 */
const darkRules = `@media (prefers-color-scheme: dark) {
  body, .card, td { background: #111 !important; color: #fff !important; } h1, p, a { color: #fff !important; } }`;

/**
 * Makes three rows, one for each item. The number of columns counts the one with the names, so
 * receiptRows(4) gives a name and three amounts in each row, and receiptRows(3) a name and two.
 * The caller puts the table around them.
 */
const receiptRows = (columns: number) =>
  ['Roofing felt', 'Nails, galvanised', 'Delivery']
    .map((item) => {
      // The first dollar sign is text, the second opens the placeholder. The amount depends on the
      // column alone, so all rows show the same: 38.9, then 149.9, then 260.9. They only have to
      // take up room, and don't add up to anything.
      const cells = Array.from({ length: columns - 1 }, (_, index) => `<td align="right">$${38.9 + index * 111}</td>`);
      // Joined with nothing between, here and for the rows. An array put straight into the text
      // would bring commas along, and a browser moves stray text within a table out in front of
      // it.
      return `<tr><td>${item}</td>${cells.join('')}</tr>`;
    })
    .join('');

/**
 * Takes the whole width up to its maximum, so two of them stand side by side where there is room
 * and stack where there isn't. Two of 300 fill a box of 600 exactly: a single space between them
 * would push the second one down. That is why the sample repeats them without a gap and sets the
 * font size of the box to 0. The body then has to set a size of its own, or its text would vanish.
 */
const column = (width: number, body: string) =>
  `<div style="display:inline-block;width:100%;max-width:${width}px;vertical-align:top">${body}</div>`;

/**
 * Mails by what is hard about them. Some are whole documents, others begin with a style element or
 * are mere fragments, and they have to stay so, since that is part of the test. Widths are chosen
 * to add up: three cells of 228 make the table of 684, two slices of 300 or three of 200 fill 600,
 * and 290, 20 and 290 do too. A gap or a lost pixel therefore shows. Pictures are data URLs and
 * need no network. The one that nobody has loaded keeps its address in data-orvu-src, which a
 * browser doesn't fetch.
 */
export const realMails: Readonly<Record<string, string>> = {
  'Outlook: a letter': `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head>${wordStyles}</head><body lang="EN-GB">
    <div class="WordSection1"><p class="MsoNormal">Dear Ines,<o:p></o:p></p><p class="MsoNormal"><o:p>&nbsp;</o:p></p>
    <p class="MsoNormal">please find the minutes attached.<o:p></o:p></p></div></body></html>`,
  'Outlook: a table from Excel': `${wordStyles}<table border="0" cellpadding="0" cellspacing="0" width="684" style="border-collapse:collapse;width:513pt">
    <col width="228" style="width:171pt"><tr>${'<td nowrap style="width:171pt;border:solid 1pt;white-space:nowrap"><p class="MsoNormal">Quarterly total</p></td>'.repeat(3)}</tr></table>`,
  'Outlook: a button with its fallback': `<!--[if mso]><v:roundrect style="width:200px"><center>Open</center></v:roundrect><![endif]-->
    <!--[if !mso]><!--><a href="https://a.example" style="display:inline-block;width:200px;padding:12px;background:#2a6;color:#fff">Open the plan</a><!--<![endif]-->`,
  'Outlook on the web': `<div class="elementToProof" style="font-family:Aptos,sans-serif;font-size:12pt;color:rgb(0,0,0)">${words(2)}</div><div id="appendonsend"></div>
    <hr style="display:inline-block;width:98%"><div id="divRplyFwdMsg" dir="ltr"><b>From:</b> Osman &lt;osman@house.example&gt;</div>`,
  'Gmail: a reply': `<div dir="ltr">Yes, gladly!</div><br><div class="gmail_quote"><div dir="ltr" class="gmail_attr">On Mon, Ines wrote:<br></div>
    <blockquote class="gmail_quote" style="margin:0px 0px 0px 0.8ex;border-left:1px solid rgb(204,204,204);padding-left:1ex">${words(2)}</blockquote></div>`,
  'Apple Mail: a picture in the text': `<body style="word-wrap:break-word;-webkit-nbsp-mode:space;line-break:after-white-space">Here it is:<div><br></div>
    <div>${picture(1200, 900)}</div><div>Sent from my phone</div></body>`,
  'MJML newsletter with dark rules': `<style>#outlook a{padding:0} body{margin:0;padding:0} table,td{border-collapse:collapse} ${darkRules}
    @media only screen and (min-width:480px){.mj-column-per-50{width:50%!important;max-width:50%}}</style>
    <div class="card" style="background-color:#f4f4f4"><div style="background:#fff;margin:0px auto;max-width:600px">
    <table align="center" border="0" cellpadding="0" cellspacing="0" role="presentation" style="width:100%"><tbody><tr><td style="direction:ltr;font-size:0px;padding:20px 0">
    ${['One', 'Two'].map((name) => `<div class="mj-column-per-50" style="font-size:0px;text-align:left;display:inline-block;vertical-align:top;width:100%"><div style="font-size:13px;line-height:1.4;padding:10px 25px"><h1>${name}</h1><p>${words(1)}</p></div></div>`).join('')}
    </td></tr></tbody></table></div></div>`,
  'Dark rules on the whole document': `<style>:root{color-scheme:light dark;supported-color-schemes:light dark} ${darkRules}</style><h1>Your order</h1><p>${words(1)}</p>`,
  'Dark rules in a sheet of their own': `<style media="(prefers-color-scheme: dark)">p{color:#fff}</style><p>${words(1)}</p>`,
  'A light sheet for light windows only': `<style>p{color:#fff} @media (prefers-color-scheme: light){p{color:#222}}</style><p>${words(1)}</p>`,
  'A receipt with four columns': `<table width="600" cellpadding="8">${receiptRows(4)}</table>`,
  'A receipt in a card': `<div style="background:#eee;padding:24px"><table align="center" width="560" style="background:#fff;padding:16px"><tr><td>
    <table width="100%" cellpadding="6">${receiptRows(3)}</table></td></tr></table></div>`,
  'A receipt with fixed cells': `<table width="640"><tr><td width="440">Return ticket, second class, with a bicycle</td><td width="200" align="right">€1,238.90</td></tr></table>`,
  'Tables in tables': `<table width="100%" bgcolor="#dddddd"><tr><td align="center"><table width="640" bgcolor="#ffffff"><tr><td><table width="600" align="center"><tr><td width="290">${words(2)}</td><td width="20"></td><td width="290">${words(2)}</td></tr></table></td></tr></table></td></tr></table>`,
  'Two columns that may stack': `<div style="max-width:600px;font-size:0">${column(300, `<p style="font-size:14px">${words(1)}</p>`).repeat(2)}</div>`,
  'A root of its own colour': `<style>html{background:#264653} body{background:#264653;color:#fff} .c{background:#fff;color:#222;padding:16px}</style><div class="c">${words(2)}</div>`,
  'A picture in slices, in cells': `<table width="600" cellpadding="0" cellspacing="0"><tr><td>${picture(300, 200, 'style="display:block"')}</td><td>${picture(300, 200, 'style="display:block"')}</td></tr><tr><td colspan="2">${picture(600, 80, 'style="display:block"')}</td></tr></table>`,
  'A picture in slices, in one line': `<table width="600" cellpadding="0" cellspacing="0"><tr><td style="font-size:0">${picture(200, 120)}${picture(200, 120)}${picture(200, 120)}</td></tr></table>`,
  'Lines of one pixel': `<p>Above</p>${spacer(600, 1)}<p>Between</p><table width="600"><tr><td bgcolor="#000000">${spacer(600, 2)}</td></tr></table><p>Below</p>`,
  'Pictures that nobody has loaded': `<table width="600"><tr><td><img data-orvu-src="https://a.example/1.png" width="600" height="300" alt="Our spring sale"></td></tr><tr><td>${words(1)}</td></tr></table>`,
  'A picture without a height': `<img style="width:100%;max-width:640px" src="data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="900" height="300"/>')}"><p>${words(1)}</p>`,
  'As high as the window': `<style>html,body{height:100%;overflow-x:hidden}</style>${`<p>${words(1)}</p>`.repeat(6)}`,
  'As high as the window, within a wrapper': `<style>html,body{height:100%}</style><div style="height:100%;overflow:auto">${`<p>${words(1)}</p>`.repeat(6)}</div>`,
  'A wrapper of 100vh': `<div style="height:100vh;overflow-y:scroll">${`<p>${words(1)}</p>`.repeat(6)}</div>`,
  'A wrapper of a fixed height': `<div style="height:120px;overflow:auto">${`<p>${words(1)}</p>`.repeat(4)}</div>`,
  'A wide table in a box that cuts': `<div style="overflow:hidden"><table width="700"><tr><td width="350">${words(1)}</td><td width="350">${words(1)}</td></tr></table></div>`,
  'A patch': `<pre>diff --git a/src/garden/compost.c b/src/garden/compost.c\n@@ -118,7 +118,7 @@ static int turn_the_heap(struct heap *heap, unsigned int weeks)\n-\tif (heap-&gt;temperature &lt; 40 &amp;&amp; heap-&gt;weeks_since_turned &gt; weeks)\n</pre>`,
  'A log with one long word': `<p style="font-family:monospace">${'QmFzZTY0IGlzIGEgbG9uZyB3b3Jk'.repeat(12)}</p>`,
  'Lines that may not break': `<div style="white-space:nowrap">${words(2)}</div>`,
  'A heading with a wide minimum': `<style>.w{min-width:600px}</style><div class="w"><h1>${words(1)}</h1></div>`,
  Arabic: `<div dir="rtl" lang="ar"><p>مرحبا إيناس، الاجتماع يوم الأربعاء الساعة التاسعة صباحا في المتحف.</p><ul><li>جدول الأعمال</li></ul></div>`,
  'Hebrew in a fixed table': `<table dir="rtl" width="600"><tr><td width="400">שלום, ההזמנה שלך בדרך ותגיע ביום רביעי בשעות הבוקר</td><td width="200">₪1,238.90</td></tr></table>`,
  Japanese: `<div style="font-family:'MS PGothic'">お世話になっております。次回の会議は水曜日の午前九時から博物館で行います。よろしくお願いいたします。</div>`,
  'A hidden preview text': `<div style="display:none;max-height:0;overflow:hidden;opacity:0">Only for the list of mails</div><p>${words(1)}</p>`,
  'Old fonts and a marquee of colours': `<center><font face="Comic Sans MS" size="5" color="#aa0000">Jumble sale</font><table border="1" width="95%"><tr><td bgcolor="yellow">Saturday</td><td>Ten o’clock</td></tr></table></center>`,
  'A calendar invitation': `<table style="width:100%;max-width:700px;border:1px solid #ccc"><tr><td style="width:60px;white-space:nowrap">When</td><td>Wednesday 14 October, 09:00 to 10:00</td></tr><tr><td>Where</td><td><a href="https://m.example/${'x'.repeat(70)}">https://m.example/${'x'.repeat(70)}</a></td></tr></table>`,
  'A flex row from a web page': `<div style="display:flex;width:720px;gap:24px"><div style="flex:1">${words(1)}</div><div style="flex:1">${words(1)}</div></div>`,
  'Only a picture': `<a href="https://a.example">${picture(640, 900)}</a>`,
  'Nothing but a signature': `<br><br><div style="color:#666">-- <br>Osman, Town Museum<br><span style="font-size:10px">Please think before you print this mail.</span></div>`,
};

/** One of three megabytes, as some programs send a whole history of replies. */
export const longMail = () => `<div>${`<blockquote><p>${words(4)}</p></blockquote>`.repeat(9000)}</div>`;
