import { installHostClipboard } from '../bridge/hostClipboard';
import { orvuContent } from './orvuContent';

// What runs when the page loads; everything else waits for the host to call `init`.
installHostClipboard();
Object.defineProperty(window, 'orvuContent', { value: orvuContent });
