/** Mail as the store keeps it. The page sees it through `mailRecords`. */

import type { MailAddress, MailBodyContent, Mailbox } from '../../../src/bridge/records/mail';

export interface StoredThread {
  readonly key: string;
  readonly account: string;
  readonly subject: string;
  /** The latest last. */
  readonly messages: StoredMessage[];
  /** That of the latest message. */
  date: number;
}

/** What a message says. */
export interface MessageContent {
  readonly from: MailAddress | undefined;
  readonly to: readonly MailAddress[];
  readonly cc: readonly MailAddress[];
  readonly bcc: readonly MailAddress[];
  readonly date: number;
  readonly text: string;
  readonly html: string | undefined;
  readonly parts: readonly StoredPart[];
  readonly listUnsubscribe?: string | undefined;
}

/** What operations change, and undoing puts back. */
export interface Filing {
  folder: Mailbox;
  /** Where it lay before the trash. */
  trashedFrom: Mailbox | null;
  labels: readonly Mailbox[];
  unread: boolean;
  starred: boolean;
  /** 0: not snoozed. */
  snoozedUntil: number;
}

export interface StoredMessage extends MessageContent, Filing {
  readonly key: string;
  readonly thread: StoredThread;
  bodyState: MailBodyContent['state'];
}

/** A file in a message. Its id is its place among them, from 1. */
export interface StoredPart {
  readonly filename: string;
  readonly size: number;
  readonly inline: boolean;
  readonly bytes: () => Uint8Array;
}

export function partOfBytes(filename: string, bytes: Uint8Array): StoredPart {
  return { filename, size: bytes.length, inline: false, bytes: () => bytes };
}

/** Filed in a folder, and nothing else. */
export function filedIn(folder: Mailbox): Filing {
  return { folder, trashedFrom: null, labels: [], unread: false, starred: false, snoozedUntil: 0 };
}

export function hasAttachments({ parts }: MessageContent): boolean {
  return parts.some((part) => !part.inline);
}

export function addressText({ name, addr }: MailAddress): string {
  return name ? `${name} <${addr}>` : addr;
}

/** Each address once, without regard to case. */
export function distinctAddresses(addresses: readonly MailAddress[]): MailAddress[] {
  const seen = new Set<string>();
  return addresses.filter(({ addr }) => !seen.has(addr.toLowerCase()) && seen.add(addr.toLowerCase()));
}
