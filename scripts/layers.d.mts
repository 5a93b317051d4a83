export function layerProblems(file: string, source: string, devPackages: readonly string[]): { line: number; text: string }[];
