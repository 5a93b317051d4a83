import { withoutKinds } from '../../bridge/hostErrors';

/** A failure in words. It may begin with its kind, by which programs go and which people don't see. */
export function FailureText({ text }: { readonly text: string }) {
  const [kind = ''] = /^ORVU_[A-Z_]+: /.exec(text) ?? [];
  return (
    <span class="orvu-failure">
      <span hidden>{kind}</span>
      {withoutKinds(text)}
    </span>
  );
}
