import { CFB, utils, write } from '@e965/xlsx';
import { expect, test } from 'vitest';
import type { SheetTab } from '../../../src/bridge/records/sheets';
import { rangeNumberStats, sheetStatusParts } from '../../../src/viewers/sheet/sheetStatus';
import { fromBase64 } from '../base64';
import { createHost } from '../createHost';
import type { Json } from '../host';
import { memoryFiles } from '../memoryFiles';
import { computeFormulas } from './computeFormulas';
import { shownValue } from './formulaValues';
import { shiftReferences } from './references';

const decode = (bytes: Uint8Array) => new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes);

function openSheet(content: string | Uint8Array, path = 'a.csv') {
  const files = memoryFiles();
  files.write(path, typeof content === 'string' ? new TextEncoder().encode(content) : content);
  const page = createHost(files).connect(null, () => {});
  // biome-ignore lint/suspicious/noExplicitAny: answers are looked at, whatever they are
  const call = (method: string, ...args: Json[]): any => page.call(method, [path, ...args]);
  return { call, read: (file = path) => decode(files.read(file)) };
}

test.each([
  ['all else stays', '\uFEFF"a";b\r\n0012;"x"\n\nragged', 1, 1, 'y', '\uFEFF"a";b\r\n0012;"y"\n\nragged'],
  ['quotes where needed', 'a,b\n1,2\n', 1, 0, 'x,"y"\nz', 'a,b\n"x,""y""\nz",2\n'],
  ['after a cell of two lines', '"a\nb",c\nd,e', 1, 1, '', '"a\nb",c\nd,'],
  ['beyond the end', 'a,b\r\n1,2', 3, 2, 'x', 'a,b\r\n1,2\r\n,\r\n,,x'],
  ['clearing what is not there', 'a\n', 5, 5, '', 'a\n'],
  ['clearing the last line', 'a,b\n1,2\n,\n,x\n', 3, 1, '', 'a,b\n1,2\n'],
  ['decimal commas', '1,5;2,5\n', 0, 1, '3', '1,5;3\n'],
  ['a title over semicolons', '\n1,5;2\n', 0, 0, 'Rent', 'Rent\n1,5;2\n'],
  ['a title with a comma', 'Budget, home\nA;1;x\nB;2;y\n', 1, 2, 'z', 'Budget, home\nA;1;z\nB;2;y\n'],
  ['under a blank first line', '\na,b\n', 1, 0, 'x;y;z', '\n"x;y;z",b\n'],
  ['tabs in a .csv', 'a\tb\n1\t2\n', 0, 0, 'x, y', '"x, y"\tb\n1\t2\n'],
  ['no new separator', 'a\nb\n', 0, 0, 'x;y', '"x;y"\nb\n'],
])('editing one cell: %s', (_, before, row, col, text, after) => {
  const { call, read } = openSheet(before);
  call('sheetSetMany', 'a', [{ row, col, text }], call('meta').hash);
  expect(read()).toBe(after);
  expect(call('sheet').tabs[0].cells[row]?.[col] ?? '').toBe(text);
});

test.each([
  ['a,b', 'stale', 'changed on disk'],
  ['a,"b\nc', null, 'never closed'],
  [new Uint8Array([0xe4, 0x2c, 0x62]), null, 'not UTF-8'],
])('%j is not written', (content, hash, reason) => {
  const { call, read } = openSheet(content);
  const before = read();
  expect(() => call('sheetSetMany', 'a', [{ row: 0, col: 0, text: 'x' }], hash)).toThrow(reason);
  expect(read()).toBe(before);
});

test.each([
  ['insert-row', 1, '1,2\n,\n3,4\n=SUM(A1:A3),=$B$3\n'],
  ['remove-row', 1, '1,2\n=SUM(A1),=#REF!\n'],
  ['insert-col', 0, ',1,2\n,3,4\n,=SUM(B1:B2),=$C$2\n'],
])('formulas follow %s', (edit, index, after) => {
  const { call, read } = openSheet('1,2\n3,4\n=SUM(A1:A2),=$B$2\n');
  call('sheetStructural', 'a', edit, index, null);
  expect(read()).toBe(after);
});

test.each([
  ['remove-row', 'a;b\nRent, May;1,5\n', [['Rent, May', '1,5']]],
  ['remove-row', 'a;b\nMay\nRent;1,5\n', [['May'], ['Rent', '1,5']]],
  ['remove-col', 'a;b\nx;1,5\n', [['b'], ['1,5']]],
])('%s of the first leaves the other cells whole', (edit, before, cells) => {
  const { call } = openSheet(before);
  call('sheetStructural', 'a', edit, 0, null);
  expect(call('sheet').tabs[0].cells).toEqual(cells);
});

test('a filled formula moves what is not fixed', () => {
  expect(shiftReferences('=A1 + A$1&"A1"&sum(B:B)', 2, 0)).toBe('=A3 + A$1&"A1"&sum(B:B)');
});

test.each([
  ['=A1+B1', '0.3'],
  ['=sum(A1:B1*10)&"x"', '3x'],
  ['=IFERROR(1/0,-50%)', '-0.5'],
  ['=IF(C1="TEXT",DATE(2026,1,2))', '2026-01-02'],
  ['=C1*2', '#VALUE!'],
  ['=SUM(A:A)', '#REF!'],
  ['=utils.date.useSerial()', '#NAME?'],
  ['=FACT(1e15)', '#NUM!'],
  ['=CRITBINOM(1e12,1e12)', '#NUM!'],
  ['=GAMMA.INV(0.5,1e12,1e12)', '#NUM!'],
  [`=MATCH("${'*a'.repeat(20)}*b",{"${'a'.repeat(90)}"},0)`, '#N/A'],
  ['=MATCH("T*?T",A1:C1,0)', '3'],
  ['=MATCH("$1.5~*",{"$1.5x","$105*","$1.5*"},0)', '3'],
  ['=1+', '#ERROR!'],
])('%s shows %s', (formula, shown) => {
  expect(shownValue(computeFormulas([['0.1', '0.2', 'text'], [formula]])[1]?.[0] ?? null)).toBe(shown);
});

test.each([
  ['decimal commas', ['1,50', '2,25', '1.003,90'], '1007.65'],
  ['dates and units', ['2026-01-02', '12 kg', '+49 30 123', '5'], '5'],
  ['what may be thousands', ['1,234', '5'], '5'],
  ['thousands', ['1,234.50', '1,234', '5'], '2473.5'],
])('a sum of %s', (_, texts, sum) => {
  const results = computeFormulas(texts.map((text) => [text, `=SUM(A1:A${texts.length})`]));
  expect(shownValue(results[0]?.[1] ?? null)).toBe(sum);
});

test.each([
  ['Germany', ['1.200,00 €', '-300,50 €', '1.250', '20,-', '+80 €'], 2249.5, 0],
  ['France', ['1 200,00', '12,50\u00a0€', '1\u202f234\u202f567,89 €', '300'], 1236080.39, 0],
  ['Switzerland', ["1'200.00", 'CHF 1’250.50', '20.-', '5-'], 2465.5, 0],
  ['the US', ['$1,200', '($300.50)', '€1200', '1,250.00', '-$5'], 3344.5, 0],
  ['India', ['₹1,23,456.50', 'Rs. 1,200.00'], 124656.5, 0],
  ['Japan', ['¥1,234', '￥1,987', '450円', '2,678円'], 6349, 0],
  ['Korea', ['₩12,500', '3,900원'], 16400, 0],
  ['Denmark', ['1.255 kr.', '389 kr.', '+500 kr.'], 2144, 0],
  ['Brazil', ['R$ 1.255', 'R$ 389', 'R$ 5,859'], 1649.859, 0],
  ['Egypt', ['١٬٢٠٠٫٥٠', '٣٠٠'], 1500.5, 0],
  ['a program', ['1.234', '2.345', '0.155', '1,25'], 4.984, 0],
  ['a club, in whole pounds', ['2025', '£1,200', '300', '2,345'], 5870, 0],
  ['a flat, in whole euros', ['1.512 €', '2.753 €', '300 €'], 4565, 0],
  ['a shop, in whole dollars', ['$1,512', '1500', '$2,753'], 5765, 0],
  ['the Netherlands', ['€ 1.255', '€ 389', '112 EUR'], 1756, 0],
  ['Chile', ['$12.990', '$8.490', '$0'], 21480, 0],
  ['a motorist', ['$3.459', '$3.299'], 6.758, 0],
  ['an Irish one', ['€1.759', '€1.739'], 3.498, 0],
  ['a Canadian one', ['$1.549', '$1.540'], 3.089, 0],
  ['a shareholder', ['$123.456', '$98.765'], 222.221, 0],
  ['a club, in whole euros', ['2025', '1.200', '300 €', '2.345'], 5870, 0],
  ['who knows', ['1,234', '300', '12 kg', '0012', 'Rent', '2026-01-02', '+49 171 234 567'], 312, 2],
])('a ledger from %s has one sum everywhere', (_, texts, sum, leftOut) => {
  const file = texts.map((text) => `"${text}"`).join('\n');
  const { call } = openSheet(`${file}\n=SUM(A1:A${texts.length})\n`);
  const rect = { top: 0, left: 0, bottom: texts.length - 1, right: 0 };
  const sumIn = (tab: SheetTab) => Number(rangeNumberStats(tab, rect).sum.toFixed(3));
  const [tab] = call('sheet').tabs;
  expect([sumIn(tab), Number(tab.display[texts.length][0])]).toEqual([sum, sum]);
  const status = sheetStatusParts(tab, { anchor: { row: 0, col: 0 }, head: { row: texts.length - 1, col: 0 } });
  expect(status.filter((part) => part.includes('counted'))).toEqual(leftOut > 0 ? [`${leftOut} not counted`] : []);
  const [exported] = openSheet(fromBase64(call('sheetExport', 'a', 'xlsx')), 'b.xlsx').call('sheet').tabs;
  // "0012" is exported as it stands.
  expect(sumIn(exported)).toBe(texts.includes('0012') ? sum - 12 : sum);
});

test('a number that could be written in two ways is read as its column is, or else as the others', () => {
  const computed = (rows: string[]) => computeFormulas(rows.map((row) => row.split(' ')))[0]?.map(shownValue);
  expect(computed(['1,200 1.200 =A1+B1', '2,5 2.500'])).toEqual(['1.2', '1200', '1201.2']);
  expect(computed(['1,200 1.200 =A1+B1', '2.5 1,5'])).toEqual(['1200', '1200', '2400']);
});

test('an exported workbook shows amounts as they were written', () => {
  const { call } = openSheet('1.250;12,50 €;0012\n20,5;(300);=1/4\n10.100.200.150;601 234 567\n');
  const [tab] = openSheet(fromBase64(call('sheetExport', 'a', 'xlsx')), 'b.xlsx').call('sheet').tabs;
  expect(tab.display).toEqual([
    ['1,250', '12.50 €', '0012'],
    ['20.5', '(300)', '0.25'],
    ['10.100.200.150', '601 234 567'],
  ]);
  expect(tab.cells[0]).toEqual(['1250', '12.5', '0012']);
});

test('long sums have no noise in their last digits', () => {
  const rows = Array.from({ length: 3000 }, (_, row) => [`${(row % 23) + 0.93}`]);
  const total = rows.reduce((cents, [text]) => cents + Math.round(Number(text) * 100), 0) / 100;
  expect(shownValue(computeFormulas([...rows, ['=SUM(A1:A3000)']])[3000]?.[0] ?? null)).toBe(String(total));
  expect(shownValue(123456789012.34)).toBe('123456789012.34');
});

test.each([
  ['=A1+7', '2026-04-02'],
  ['=30+A1-A2', '2'],
  ['=A2-A1', '28'],
  ['=A3-1', '2026-03-28 17:30'],
  ['=A1+9/1440', '2026-03-26 00:09'],
  ['=(A3-A1)*24', '89.5'],
  ['=A1<DATE(2026,3,27)', 'TRUE'],
  ['=DATE(2026,3,26)=A1', 'TRUE'],
  ['=TODAY()-TODAY()', '0'],
  ['=A4+1', '#VALUE!'],
])('with typed dates, %s shows %s', (formula, shown) => {
  const dates = ['2026-03-26', '2026-04-23', '2026-03-29 17:30', '2026-02-31'];
  const results = computeFormulas([...dates, formula].map((text) => [text]));
  expect(shownValue(results[4]?.[0] ?? null)).toBe(shown);
});

test('a long chain is computed, and a ring is an error in all its cells', () => {
  const chain = Array.from({ length: 20_000 }, (_, row) => [`=A${row + 2}+1`]);
  expect(computeFormulas([...chain, ['0']])[0]).toEqual([20_000]);
  expect(computeFormulas([['=B1', '=A1+1']])[0]?.map(shownValue)).toEqual(['#REF!', '#REF!']);
});

test.each(['xlsx', 'xlsm', 'xlsb', 'xls', 'ods'] as const)('a workbook as .%s is read and converted', (bookType) => {
  const book = utils.book_new(utils.aoa_to_sheet([['Rent', 1234.5]]), 'Year');
  const { call, read } = openSheet(new Uint8Array(write(book, { type: 'array', bookType })), `b.${bookType}`);
  expect(call('sheet')).toMatchObject({ kind: 'workbook', tabs: [{ name: 'Year', flags: [[0, 1]] }] });
  expect([...call('sheetConvert', false), ...call('sheetConvert', false)]).toEqual(['b - Year.csv', 'b - Year 2.csv']);
  expect(read('b - Year.csv')).toBe('Rent,1234.5\n');
});

test('dates in odd formats are dates, and a formula without a result shows itself', () => {
  const sheet = utils.aoa_to_sheet([[46000, 5, null]]);
  Object.assign(sheet.A1, { z: 'dd.mm.yyyy' });
  sheet.C1 = { t: 'n', f: 'B1*2' };
  const { call, read } = openSheet(new Uint8Array(write(utils.book_new(sheet, 'a'), { type: 'array' })), 'b.xlsx');
  expect(call('sheet').tabs[0].display).toEqual([['2025-12-09', '5', '=B1*2']]);
  call('sheetConvert', false);
  expect(read('b - a.csv')).toBe('2025-12-09,5,=B1*2\n');
});

test('a converted workbook keeps what its formats hide of dates and times', () => {
  const formats = ['dd/mm/yyyy', 'd-mmm', '[Red]h:mm', '[h]:mm', '0.0'];
  const sheet = utils.aoa_to_sheet([formats.map(() => 46000.5625)]);
  for (const [col, z] of formats.entries()) Object.assign(sheet[utils.encode_cell({ r: 0, c: col })], { z });
  const { call, read } = openSheet(new Uint8Array(write(utils.book_new(sheet, 'a'), { type: 'array' })), 'b.xlsx');
  call('sheetConvert', false);
  expect(read('b - a.csv')).toBe('2025-12-09 13:30,2025-12-09 13:30,13:30,1104013:30,46000.5625\n');
});

test.each(['no workbook', 'PKW,Bus', 'PK\x03\x04 cut off'])('a broken workbook says so: %j', (content) => {
  expect(() => openSheet(content, 'b.xlsx').call('sheet')).toThrow('b.xlsx could not be read');
});

test.each([
  ['its directory', [0x50, 0x4b, 1, 2], 24],
  ['the head of a file', [0x50, 0x4b, 3, 4], 22],
])('a workbook that would fill the memory is not unpacked, by what %s says', (_, mark, field) => {
  const bytes = new Uint8Array(write(utils.book_new(utils.aoa_to_sheet([['a']])), { type: 'array', bookType: 'xlsx' }));
  const at = bytes.findIndex((_, index) => mark.every((byte, offset) => bytes[index + offset] === byte));
  new DataView(bytes.buffer).setUint32(at + field, 3_000_000_000, true);
  expect(() => openSheet(bytes, 'b.xlsx').call('sheet')).toThrow('b.xlsx could not be read: it is too large');
});

test('a workbook that is locked by a password says so', () => {
  const locked = CFB.utils.cfb_new();
  for (const name of ['/EncryptionInfo', '/EncryptedPackage']) CFB.utils.cfb_add(locked, name, [4, 0, 4, 0]);
  const { call } = openSheet(new Uint8Array(CFB.write(locked, { type: 'array' })), 'b.xlsx');
  expect(() => call('sheet')).toThrow(/could not be read: .*password/);
});

test('exports hold the shown values', () => {
  const { call } = openSheet('a|b,0012\n=1+1\n');
  const exported = (format: string) => fromBase64(call('sheetExport', 'a', format));
  expect(decode(exported('md'))).toBe('| a\\|b | 0012 |\n| --- | --- |\n| 2 |  |\n');
  expect(openSheet(exported('xlsx'), 'b.xlsx').call('sheet').tabs[0].display).toEqual([['a|b', '0012'], ['2']]);
});

test("the result of a workbook's formula is shown as a number that can be summed", () => {
  const results = ['#,##0.00', '"$"#,##0.00', '0.000'].map((z) => ({ t: 'n', v: 1234.5, f: 'D1', z }));
  const sheet = utils.aoa_to_sheet([[...results, { t: 'n', v: 1234.5, z: '#,##0.00' }]]);
  const bytes = new Uint8Array(write(utils.book_new(sheet), { type: 'array', bookType: 'xlsx' }));
  const [tab] = openSheet(bytes, 'b.xlsx').call('sheet').tabs;
  expect(tab.display).toEqual([['1234.50', '1234.5', '1234.500', '1,234.50']]);
});
