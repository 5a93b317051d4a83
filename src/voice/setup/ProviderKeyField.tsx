/*
 * Takes a provider's key, hands it to the host and can have the engine try it. The input is
 * uncontrolled, so the key never enters component state; it is read once and the field is emptied.
 * A test first stores what is still in the field, then waits for the outcome of storing before it
 * asks the engine.
 */
import { useRef, useState } from 'preact/hooks';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { setupErrorText } from '../engine/voiceErrors';
import { voiceRequest } from '../engine/voiceRequest';
import { providerKeyStored, storeProviderKey } from './setupState';

type KeyTest = 'none' | 'running' | 'works' | { readonly problem: string };

async function testKey(provider: string): Promise<KeyTest> {
  // Without a stored key there is nothing to test, and the result goes back to showing nothing.
  if (!(await providerKeyStored())) return 'none';
  return voiceRequest({ t: 'test-key', provider }).then(
    () => 'works',
    (error: unknown) => ({ problem: setupErrorText(error) }),
  );
}

/** Takes a provider's key. It goes to the host when the field is left, and the page keeps nothing of it. */
export function ProviderKeyField({ provider, label }: { readonly provider: string; readonly label: string }) {
  const field = useRef<HTMLInputElement>(null);
  const [test, setTest] = useState<KeyTest>('none');

  const store = () => {
    const key = field.current?.value.trim();
    if (!field.current || !key) return;
    // Emptied before the key is sent, so a second call finds nothing and stops above: leaving the
    // field by pressing Test stores the key once, though both call this.
    field.current.value = '';
    // An earlier result belonged to the key that is now replaced.
    setTest('none');
    storeProviderKey(provider, key);
  };
  const runTest = async () => {
    store();
    setTest('running');
    setTest(await testKey(provider));
  };

  return (
    <div class="orvu-voice-key">
      <input
        ref={field}
        type="password"
        class="orvu-input mod-sm"
        aria-label={`${label} key`}
        placeholder="Paste a key"
        autocomplete="off"
        spellcheck={false}
        onBlur={store}
      />
      <TextButton label="Test" mods="mod-ghost" disabled={test === 'running'} onClick={runTest} />
      {test === 'works' && (
        <span class="orvu-voice-key-ok">
          <Icon name="check" size={13} /> Works
        </span>
      )}
      {typeof test === 'object' && <span class="orvu-voice-key-bad">{test.problem}</span>}
    </div>
  );
}
