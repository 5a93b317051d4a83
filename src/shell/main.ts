import { installByteBuffer } from '../bridge/desktop/byteBuffer';
import { installHostClipboard } from '../bridge/hostClipboard';
import { orvuContent } from './orvuContent';

// What runs when the page loads; everything else waits for the host to call `init`.
installByteBuffer();
installHostClipboard();
Object.defineProperty(window, 'orvuContent', { value: orvuContent });
