/** Whether things are to appear in place: the person's preference says so, or else the system. */
export function wantsLessMotion(): boolean {
  const { motion } = document.documentElement.dataset;
  return motion === 'reduce' || (motion !== 'full' && matchMedia('(prefers-reduced-motion: reduce)').matches);
}
