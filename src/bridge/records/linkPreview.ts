/** What the host found out about a web address. A type only: both sides import it. */
export interface LinkPreview {
  readonly url: string;
  readonly title: string | null;
  readonly description: string | null;
  readonly siteName: string | null;
  /** Paths below the asset origin, like `cardPath`. */
  readonly iconPath: string | null;
  readonly cardPath: string | null;
  /** "ok", "error" and others. */
  readonly status: string;
}
