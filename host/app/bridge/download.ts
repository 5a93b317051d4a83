/** Saves a file where the browser keeps such, and answers its name there. */
export function download(name: string, content: Blob): string {
  const link = document.createElement('a');
  link.href = temporaryAddress(content);
  link.download = fileName(name);
  link.click();
  return link.download;
}

/** An address that leads to the content for a minute. */
export function temporaryAddress(content: Blob): string {
  const address = URL.createObjectURL(content);
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
  return address;
}

/** Names come from views and notes: they may hold slashes, or nothing before the dot. */
function fileName(name: string): string {
  const plain = name.replace(/[/\\:]/g, '-');
  return plain.startsWith('.') ? `Untitled${plain}` : plain;
}
