/** Why a source can't be drawn: a sentence that says what to change, shown above the source. */
export class ChartProblem extends Error {}
