/*
 * Lets the user decide whether agents may use mail, what they may do in each account, and which
 * detected tools get the mail skill. The choices are kept in local state, filled at first from the
 * stored policy, and nothing is written until finish runs. Finish stores the policy first, then
 * installs the skill, then calls onDone; a failure on the way keeps the step open with its
 * message. Skipping goes through the same function with agents turned off.
 */
import { useEffect, useState } from 'preact/hooks';
import { mailSkillInstall } from '../../bridge/desktop/desktopOnly';
import type { MailAccount } from '../../bridge/records/mail';
import { listAgentMailTargets } from '../../bridge/services/mail';
import { classNames } from '../../shared/classNames';
import { PanelRow } from '../../shared/controls/PanelRow';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { SwitchRow } from '../../shared/controls/SwitchRow';
import { liftToasts } from '../../shared/toast/toast';
import { agentLabelOf } from '../../state/agentSessions';
import {
  type AgentAccountPolicy,
  agentAccessLevels,
  agentMailPolicy,
  storeAgentMailPolicy,
} from '../approvals/agentPolicy';
import { parseMailError } from '../mailErrors';
import { mailAccounts } from '../mailState';
import { AccountLine } from './AccountStatusRow';
import { ErrorLine, StepButton } from './formParts';

const mainLabel = 'Let agents use email';
const autoLabel = 'Send without asking';
/**
 * Used for an account that has no entry in the policy, both when it is shown and when it is
 * stored.
 */
const defaultRights: AgentAccountPolicy = { access: 'draft', auto_send: false };

interface AccountRightsProps {
  readonly account: MailAccount;
  readonly rights: AgentAccountPolicy;
  readonly disabled: boolean;
  readonly onChange: (rights: AgentAccountPolicy) => void;
}

/**
 * Holds no state: each change goes up as a full copy of the rights with one field replaced. The
 * switch for sending without asking is drawn just for "send" access, as it has no meaning for the
 * other levels.
 */
function AccountRights({ account, rights, disabled, onChange }: AccountRightsProps) {
  return (
    <div class={classNames('orvu-mail-ob-group', disabled && 'is-off')}>
      <AccountLine account={account} />
      <SelectSetting
        label={`Agent access for ${account.address}`}
        value={rights.access}
        options={agentAccessLevels}
        disabled={disabled}
        onPick={(access) => onChange({ ...rights, access })}
      />
      {rights.access === 'send' && (
        <PanelRow label={autoLabel} hint="Sends after the undo window instead of waiting for you.">
          <SwitchRow
            label={autoLabel}
            checked={rights.auto_send}
            disabled={disabled}
            onChange={(auto_send) => onChange({ ...rights, auto_send })}
          />
        </PanelRow>
      )}
    </div>
  );
}

/**
 * Tools report failures in their results, so these are gathered and thrown as one error for finish
 * to show. Results without an error drop out of the list; failures "a" and "b" become "a; b". One
 * tool's failure thus doesn't hide another's.
 */
function installSkill(tools: readonly string[]): void {
  const results: readonly { readonly error?: string }[] = mailSkillInstall(tools);
  const failures = results.flatMap(({ error }) => error ?? []);
  if (failures.length > 0) throw new Error(failures.join('; '));
}

interface MailAgentsStepProps {
  readonly wasOnboarded: boolean;
  readonly onDone: () => void;
}

/** The last step on a desktop: what agents may do in each account. */
export function MailAgentsStep({ wasOnboarded, onDone }: MailAgentsStepProps) {
  const policy = agentMailPolicy.value;
  // Starts off in one case: mail was set up before and the stored policy has agents off. On a
  // first run it starts on even if a policy with agents off exists.
  const [isOn, setOn] = useState(!policy || !wasOnboarded || policy.agents);
  // The stored policy is just the starting value. Later changes to it don't overwrite what the
  // user has picked here.
  const [rights, setRights] = useState(policy?.accounts ?? {});
  /** Whether each detected tool gets the skill. */
  const [tools, setTools] = useState<Readonly<Record<string, boolean>>>({});
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  // Runs once, after the first draw. Detected tools start ticked and undetected ones are left out,
  // so the list is empty until the answer arrives.
  useEffect(() => {
    void listAgentMailTargets().then((targets) =>
      setTools(Object.fromEntries(targets.filter(({ detected }) => detected).map(({ id }) => [id, true]))),
    );
  }, []);

  // Runs for both buttons; skip tells them apart.
  const finish = async (skip: boolean) => {
    setError(null);
    setBusy(true);
    const agents = !skip && isOn;
    // Built from the present accounts and not from the rights, so entries for accounts that are
    // gone are dropped and untouched accounts get the defaults.
    const accounts = mailAccounts.peek().map(({ id }) => {
      const { access, auto_send } = rights[id] ?? defaultRights;
      // Going from "send" back to "draft" hides the switch but leaves its value in the state.
      // Without this check, access "draft" with auto_send true would be stored; here it becomes
      // false.
      return [id, { access, auto_send: auto_send && access === 'send' }] as const;
    });
    try {
      // Skipping on a later visit leaves the stored policy as it is. Skipping on the first run
      // still writes one, with agents off, so that the choice is on record.
      if (!(skip && wasOnboarded)) await storeAgentMailPolicy({ v: 1, agents, accounts: Object.fromEntries(accounts) });
      // The policy is already stored at this point. If an install fails, pressing Finish again
      // writes the same policy once more and retries the ticked tools.
      if (agents) installSkill(Object.keys(tools).filter((tool) => tools[tool]));
      onDone();
    } catch (failure) {
      // The buttons come back after a failure so that the step can be tried again or skipped.
      setError(parseMailError(failure).message);
      setBusy(false);
    }
  };

  return (
    <>
      <PanelRow label={mainLabel}>
        <SwitchRow label={mainLabel} checked={isOn} onChange={setOn} />
      </PanelRow>
      {mailAccounts.value.map((account) => (
        <AccountRights
          key={account.id}
          account={account}
          rights={rights[account.id] ?? defaultRights}
          disabled={!isOn}
          onChange={(next) => setRights({ ...rights, [account.id]: next })}
        />
      ))}
      {Object.entries(tools).map(([tool, checked]) => (
        <label key={tool} class="orvu-check-label">
          <input
            type="checkbox"
            class="orvu-checkbox"
            checked={checked}
            onChange={() => setTools({ ...tools, [tool]: !checked })}
          />
          Add the orvu-mail skill to {agentLabelOf(tool) ?? tool}
        </label>
      ))}
      <ErrorLine error={error} />
      <div ref={liftToasts} class="orvu-mail-ob-footer">
        <StepButton label="Skip for now" disabled={isBusy} onClick={() => void finish(true)} />
        <StepButton label="Finish" primary disabled={isBusy} busy={isBusy} onClick={() => void finish(false)} />
      </div>
    </>
  );
}
