import { unavailableOnMobile } from './desktopOnly';

/** What the app lock's windows tell each other on the desktop. */
export const appLockChannels = {
  changed: 'app-lock',
  locked: 'app-lock-locked',
  state: 'app-lock-state',
  touchId: 'app-lock-touchid',
  passcode: 'app-lock-passcode',
  configure: 'app-lock-configure',
} as const;

interface MessageChannel {
  on: AddListener;
  once: AddListener;
  off: AddListener;
  addListener: AddListener;
  removeListener: AddListener;
  removeAllListeners: AddListener;
  sendSync(channel: string, ...args: unknown[]): unknown;
  send(channel: string, ...args: unknown[]): void;
  /** Reading it fails already. */
  readonly invoke: (channel: string, ...args: unknown[]) => Promise<unknown>;
}

type AddListener = (...args: unknown[]) => MessageChannel;

/** No other window will ever send anything. */
const ignoreListener: AddListener = () => ipcRenderer;

const members: Readonly<Record<string, unknown>> = {
  on: ignoreListener,
  once: ignoreListener,
  off: ignoreListener,
  addListener: ignoreListener,
  removeListener: ignoreListener,
  removeAllListeners: ignoreListener,

  /** A phone locks itself, so the app never is. */
  sendSync(channel: string) {
    return channel === appLockChannels.locked ? false : unavailableOnMobile(`ipcRenderer.sendSync(${channel})`);
  },

  send(channel: string) {
    if (channel !== 'user-state-written') unavailableOnMobile(`ipcRenderer.send(${channel})`);
  },
};

/** The desktop's channel between windows. On the phone there is one window, and most of it fails by name. */
export const ipcRenderer = new Proxy({} as MessageChannel, {
  get(_, name) {
    const member = String(name);
    return Object.hasOwn(members, member) ? members[member] : unavailableOnMobile(`ipcRenderer.${member}`);
  },
});
