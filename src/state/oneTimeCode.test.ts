/*
 * Plays the user by resolving the request in codePrompt, so no dialog is needed. That signal is
 * shared by the tests, and the last one leaves its second request open.
 */
import { expect, test } from 'vitest';
import { codePrompt, requestCode, withStepUp } from './oneTimeCode';

const guarded = async (code?: string) =>
  code === '123' ? { ok: true } : { ok: false, code: code ? 'totp_invalid' : 'totp_required' };

async function answer(error: boolean, code: string | null): Promise<void> {
  // The prompt comes only once the action's promise has settled, hence the poll. Matching error as
  // well makes sure that the second answer meets the repeated request.
  await expect.poll(() => codePrompt.value).toMatchObject({ title: "Confirm it's you", error });
  codePrompt.value?.resolve(code);
}

test.each([
  ['123', { ok: true }],
  [null, { ok: false, error: '' }],
])('after a wrong code it asks again, and %s ends it', async (code, expected) => {
  const result = withStepUp(guarded);
  await answer(false, '999');
  await answer(true, code);
  expect(await result).toEqual(expected);
  expect(codePrompt.value).toBeNull();
});

test('another refusal asks for nothing', async () => {
  expect(await withStepUp(async () => ({ ok: false, code: 'quota' }))).toEqual({ ok: false, code: 'quota' });
});

test('a newer request cancels the one before', async () => {
  const first = requestCode('One');
  void requestCode('Two');
  expect(await first).toBeNull();
  expect(codePrompt.value?.title).toBe('Two');
});
