import { isolateHistory } from '@codemirror/commands';

/** Belongs to every edit that a command makes: what is typed right after it is undone on its own. */
const oneStep = { annotations: isolateHistory.of('after'), scrollIntoView: true } as const;

/** Formats what is there. */
export const formatEdit = { ...oneStep, userEvent: 'input.format' } as const;

/** Inserts something that was chosen. */
export const insertEdit = { ...oneStep, userEvent: 'input.complete' } as const;
