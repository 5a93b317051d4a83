/** What the host found out about a web address. Types only: both sides import them. */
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

export interface LinkPreviewRequests {
  /** Always answers: a request that failed is never made again. */
  'host.linkPreview'(url: string): LinkPreview;
}
