/** The processor time that some work takes in Node.js. Unlike the clock, it stands still while other programs run. */
export function processorMs(work: () => unknown): number {
  const before = process.cpuUsage();
  work();
  const { user, system } = process.cpuUsage(before);
  return (user + system) / 1000;
}
