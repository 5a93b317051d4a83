/** The desktop's messages about the sessions of agents. On the phone nothing travels on them. */
export const agentChannels = {
  agents: 'acp-agents',
  recheck: 'acp-recheck',
  list: 'acp-list',
  open: 'acp-open',
  follow: 'acp-follow',
  unfollow: 'acp-unfollow',
  prompt: 'acp-prompt',
  cancel: 'acp-cancel',
  permission: 'acp-permission',
  setConfig: 'acp-set-config',
  close: 'acp-close',
  fork: 'acp-fork',
  snapshot: 'acp-snapshot',
  update: 'acp-update',
  live: 'acp-live',
  reveal: 'acp-reveal',
  diagnostics: 'acp-diagnostics',
  recent: 'acp-recent',
  adopt: 'acp-adopt',
  tabs: 'acp-tabs',
} as const;

/** The desktop's messages about its terminals. On the phone nothing travels on them. */
export const terminalChannels = {
  harnesses: 'pty-harnesses',
  spawn: 'pty-spawn',
  write: 'pty-write',
  resize: 'pty-resize',
  kill: 'pty-kill',
  list: 'pty-list',
  replay: 'pty-replay',
  data: 'pty-data',
  exited: 'pty-exited',
} as const;
