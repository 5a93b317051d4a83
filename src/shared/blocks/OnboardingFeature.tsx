/*
 * Lays out an icon, a title and a text as one entry; the icon is hidden from assistive technology,
 * so the words must carry the meaning alone.
 */
import { Icon } from '../icons/Icon';

interface OnboardingFeatureProps {
  readonly icon: string;
  readonly title: string;
  readonly body: string;
}

/** One thing that a feature offers, on its first screen. */
export function OnboardingFeature({ icon, title, body }: OnboardingFeatureProps) {
  return (
    <div class="orvu-ob-feature">
      <span class="orvu-ob-feature-icon" aria-hidden="true">
        <Icon name={icon} size={18} />
      </span>
      <span class="orvu-ob-feature-title">{title}</span>
      <span class="orvu-ob-feature-body">{body}</span>
    </div>
  );
}
