import { computed } from '@preact/signals';
import { signedIn } from '../../state/account';

/** Whether the cloud engine can be used: it needs an account. */
export const voiceAvailability = computed(() => (signedIn.value ? 'available' : 'signed-out'));
