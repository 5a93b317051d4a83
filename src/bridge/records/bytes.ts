/** Bytes as they cross the bridge: standard base64 with padding. */
export type Base64 = string;
