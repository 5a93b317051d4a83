/** What page and host tell each other about properties and tasks. Types only: both sides import them. */

export type PropertyType =
  'text' | 'number' | 'checkbox' | 'date' | 'datetime' | 'list' | 'tags' | 'link' | 'links' | 'select' | 'multiselect';

/** The properties that a vault declares, and how the type of any other value is guessed. */
export interface PropertySchema {
  /** In file order. */
  readonly properties: Readonly<Record<string, PropertySpec>>;
  readonly inference: {
    readonly order: readonly string[];
    /** Regular expressions. */
    readonly date_pattern: string;
    readonly datetime_pattern: string;
  };
}

export interface PropertySpec {
  readonly type: PropertyType;
  readonly options?: readonly string[];
  /** Those options that mean "finished". */
  readonly completed?: readonly string[];
  /** Other options in some folders; the first that matches counts. */
  readonly scopes?: readonly PropertyScope[];
  readonly readonly?: boolean;
  readonly min?: number;
  readonly max?: number;
  readonly default?: unknown;
}

export interface PropertyScope {
  /** A glob. */
  readonly path: string;
  readonly options: readonly string[];
  readonly completed?: readonly string[];
}

/** A property with a meaning of its own for the app. */
export interface ReservedProperty {
  readonly key: string;
  readonly valueType: PropertyType;
  readonly builtins?: readonly BuiltinType[];
}

export interface BuiltinType {
  readonly id: string;
  readonly icon: string;
  readonly label: string;
  readonly blurb: string;
}

/** The words that the vault's tasks use. */
export interface TaskVocabulary {
  readonly status: readonly string[];
  /** The first means "done", later ones "cancelled". */
  readonly completed: readonly string[];
  /** Lowest first. */
  readonly priority: readonly string[];
  readonly recurrence: readonly string[];
  /** Properties that a task offers as empty rows. */
  readonly declared: readonly { readonly key: string; readonly expected: PropertyType }[];
  readonly initial?: string;
}
