/** The three ways to answer a message, as cards and the reply bar offer them. Each icon is named like its mode. */
export const replyModes = [
  { mode: 'reply', label: 'Reply' },
  { mode: 'reply-all', label: 'Reply all' },
  { mode: 'forward', label: 'Forward' },
] as const;
