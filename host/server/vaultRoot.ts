/** The vault's root as pages know it. No real path reaches them. */
export const vaultRoot = '/vault';
