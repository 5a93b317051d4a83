/** Whether a style or a paint loads anything from outside its own document. */
export function loadsFiles(css: string): boolean {
  return /url\((?!\s*["']?#)|image-set\(|\\/i.test(css);
}
