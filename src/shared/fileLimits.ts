/*
 * What files may cost. They come from anybody, and a small one can ask for hours of work or gigabytes of memory. Nobody
 * reaches these limits by writing; beyond them a file is shown in part, as it is written, or not at all, and says so where
 * something is missing. What the grammar of notes refuses stands in `editor/dialect/parserLimits.ts`.
 */

// Notes

/** Lists, quotes and marks within each other. Chromium and WebKit give up at some depth too. */
export const noteNestingLimit = 30;
/** What the paragraphs of a rendered text may cost, in steps of Lezer. Beyond, they are shown as they are written. */
export const renderStepLimit = 50_000_000;
/** What the paragraphs of a text may cost when it is indexed, in steps of Lezer. The index reads less of each. */
export const outlineStepLimit = 200_000_000;
/** Marks of bold text and pictures in one paragraph: they may lie inside each other, and Lezer goes into each. */
export const nestedMarkLimit = 2000;
/** Nobody finds a way through more headings, and each takes its time. */
export const headingLimit = 10_000;
/** The length of a heading whose marks are read. */
export const headingLengthLimit = 10_000;
/** Notes embedded within each other. */
export const embedDepthLimit = 3;
/** All embedded notes of a page together, in characters: a few that embed each other often would never end. */
export const embeddedTextLimit = 1_000_000;
/** What links to one long address may add to a page: pictures in notes of other programs can be megabytes of text. */
export const repeatedAddressLimit = 100_000;

// Tables in notes

/** The source of a table that the editor draws. */
export const tableLengthLimit = 100_000;
/** The most written cells that the editor draws: Chromium lays out all of them at once, in sight or not. */
export const tableCellLimit = 15_000;
/**
 * Cells that a table gets where its rows are shorter than its head: their number could grow with the square of the
 * text.
 */
export const addedCellLimit = 5000;

// Properties, charts and bases

/** The length up to which a block of YAML is read. */
export const yamlLengthLimit = 100_000;
export const yamlDepthLimit = 100;
/** Few lines of YAML can name each other so often that they stand for billions of values. */
export const yamlValueLimit = 20_000;
/** A file that a chart takes its numbers from. */
export const chartFileLimit = 10_000_000;
/** The parts of a base's expression, and how deep they may lie: its tree is followed by recursion. */
export const expressionLengthLimit = 2000;
export const expressionDepthLimit = 100;
/** A computed text: formulas that double each other's would fill the memory. */
export const formulaTextLimit = 10_000;
/** The text in all cells of a view. */
export const viewTextLimit = 20_000_000;

// Sheets

/** What the files in a workbook take when they are unpacked, in bytes. */
export const unpackedBytesLimit = 100_000_000;
/** A small workbook can name cells far apart, and the gaps between them are filled. */
export const sheetCellLimit = 10_000_000;
/** How many cells all formulas of a sheet may read together. The page waits meanwhile; the rest shows "#CALC!". */
export const formulaReadLimit = 20_000_000;
