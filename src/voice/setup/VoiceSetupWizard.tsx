/*
 * Draws the voice setup as one page at a time: an introduction, then one page for each entry of
 * `setupSteps`. The page comes from the `setupStep` signal, so a button never switches pages
 * itself: it calls `goToSetupStep` or `leaveSetupStep`, and the changed signal renders the next
 * page. Going back is immediate, while going on first waits for a key that is still being stored
 * and can fail, in which case the page stays and `setupError` appears above the buttons.
 */
import type { ComponentType } from 'preact';
import { useEffect } from 'preact/hooks';
import { OnboardingFeature } from '../../shared/blocks/OnboardingFeature';
import { classNames } from '../../shared/classNames';
import { TextButton } from '../../shared/controls/TextButton';
import { pickAndTranscribe } from '../commands/transcribe';
import { startVoice } from '../engine/voiceSettings';
import { speechModel } from './engines';
import { CleanupStep, DoneStep, MeetingsStep } from './laterSteps';
import { MicrophoneStep } from './MicrophoneStep';
import { ShortcutStep } from './ShortcutStep';
import { SpeechEngineStep } from './SpeechEngineStep';
import {
  goToSetupStep,
  leaveSetupStep,
  type SetupStep,
  setupError,
  setupStep,
  setupSteps,
  setupStepTitles,
} from './setupState';

/**
 * The `Record` over `SetupStep` makes the type check fail when a step is added to `setupSteps`
 * without a body here.
 */
const setupStepBody: Readonly<Record<SetupStep, ComponentType>> = {
  mic: MicrophoneStep,
  engine: SpeechEngineStep,
  shortcut: ShortcutStep,
  meetings: MeetingsStep,
  cleanup: CleanupStep,
  done: DoneStep,
};

function IntroPage() {
  // `speechModel` is undefined until a download has begun, which counts as not ready and keeps the
  // file button disabled.
  const isReady = speechModel()?.state === 'ready';
  return (
    <>
      <h2 class="orvu-page-title orvu-voice-ob-title">Talk instead of type</h2>
      <div class="orvu-voice-ob-body mod-intro">
        <OnboardingFeature
          icon="mic"
          title="Dictate anywhere"
          body="Hold a key, speak, and the words appear in any app."
        />
        <OnboardingFeature
          icon="audio-waveform"
          title="Meetings without a bot"
          body="orvu listens to your microphone and your computer's sound. Nobody joins the call."
        />
        <OnboardingFeature
          icon="shield-check"
          title="Private by default"
          body="Speech becomes text on this computer. Devev Idari is there when you want it."
        />
      </div>
      <div class="orvu-voice-ob-foot">
        <TextButton
          label="Transcribe a file"
          mods="mod-ghost"
          large
          title={isReady ? undefined : 'Works once the speech model is downloaded'}
          disabled={!isReady}
          onClick={pickAndTranscribe}
        />
        <TextButton label="Set up Voice" mods="mod-primary" large onClick={() => goToSetupStep(setupSteps[0])} />
      </div>
    </>
  );
}

function StepPage({ step }: { readonly step: SetupStep }) {
  // Drives both the dots and the Back button. On 'shortcut' it is 2, so dots 0 and 1 are done and
  // dot 2 is active; on 'mic' it is 0, and the lookup at -1 finds nothing, so Back falls through
  // to 'intro'.
  const place = setupSteps.indexOf(step);
  const Body = setupStepBody[step];
  // Skip and Continue share this handler, so Skip undoes nothing that was already chosen on the
  // page.
  const goOn = ({ currentTarget }: { readonly currentTarget: HTMLElement }) => {
    // Safari leaves the focus in a field when a button is tapped, and a pasted key is stored only once that is left.
    currentTarget.focus();
    // Has to follow the focus change: `leaveSetupStep` takes up the pending key save at the moment
    // it is called, and a save begun later would not be waited for.
    void leaveSetupStep(step);
  };
  return (
    <>
      <h2 class="orvu-page-title orvu-voice-ob-title">{setupStepTitles[step]}</h2>
      <div class="orvu-voice-ob-dots" aria-hidden="true">
        {setupSteps.map((id, index) => (
          <span key={id} class={classNames(index === place && 'is-active', index < place && 'is-done')} />
        ))}
      </div>
      <div class="orvu-voice-ob-body">
        <Body />
      </div>
      {setupError.value && (
        <p class="orvu-voice-ob-error" role="alert">
          {setupError.value}
        </p>
      )}
      <div class="orvu-voice-ob-foot">
        <TextButton
          label="Back"
          mods="mod-ghost"
          large
          onClick={() => goToSetupStep(setupSteps[place - 1] ?? 'intro')}
        />
        {step !== 'done' && <TextButton label="Skip" mods="mod-ghost" large onClick={goOn} />}
        <TextButton
          label={step === 'done' ? 'Start using Voice' : 'Continue'}
          mods="mod-primary"
          large
          onClick={goOn}
        />
      </div>
    </>
  );
}

/** Sets voice up on this device. Every choice is stored at once, so the buttons only move between pages. */
export function VoiceSetupWizard() {
  // Starts the engine once per mount. A failed start is swallowed so that the pages still work,
  // and `void` keeps the promise from being returned where the effect expects a clean-up function.
  useEffect(() => void startVoice().catch(() => {}), []);
  const step = setupStep.value;
  return (
    <div class="orvu-voice-ob">
      <div class="orvu-voice-ob-card-frame">{step === 'intro' ? <IntroPage /> : <StepPage step={step} />}</div>
    </div>
  );
}
