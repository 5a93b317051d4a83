import { applyVoiceSettings, voiceDevice, voicePerson } from './voiceState';

/** After a save that did not go through: draws switches and choice lists anew, so that they show what is stored. */
export function showStoredSettings(): void {
  const device = voiceDevice.peek();
  const person = voicePerson.peek();
  if (device) applyVoiceSettings({ device: { ...device }, person: person && { ...person } });
}
