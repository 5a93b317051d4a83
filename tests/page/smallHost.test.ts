import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import guide from '../../docs/native-host.md?raw';
import { letFrameImport } from '../support/testFrame';

test('the host that the guide shows opens a note and keeps what is typed', async () => {
  const [host = '', start = ''] = Array.from(guide.matchAll(/```js\n(.*?)```/gs), ([, code]) => code);
  const frame = document.body.appendChild(document.createElement('iframe'));
  frame.title = 'Page';
  frame.style.cssText = 'width: 390px; height: 600px';
  const inside = frame.contentWindow;
  if (!inside || !frame.contentDocument) throw new Error('no frame');
  letFrameImport(inside);
  frame.contentDocument.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';

  const run = (type: string, code: string) => {
    const script = frame.contentDocument?.createElement('script');
    frame.contentDocument?.head.append(Object.assign(script ?? {}, { type, textContent: code }) as HTMLScriptElement);
  };
  run('text/javascript', host);
  run('module', `import '/src/shell/main.ts'; ${start}`);

  const shown = page.frameLocator(page.getByTitle('Page'));
  const text = shown.getByRole('textbox', { name: 'Text' });
  // The whole page loads in the frame, module by module.
  await expect.element(text, { timeout: 150_000 }).toHaveTextContent('Write a host');
  expect(shown.getByText('Not a text file').query()).toBeNull();
  await userEvent.click(text);
  await userEvent.keyboard('{Control>}{End}{/Control}and try it');
  const saved = () => Reflect.get(inside, 'eval')("files.get('Hello.md')");
  await expect.poll(saved).toBe('# Hello\n\n- [ ] Write a host\nand try it');
});
