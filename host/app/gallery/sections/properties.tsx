/*
 * Shows a note's properties as a summary and as editable rows, both fed from one state object.
 * Plain sample values are wrapped into tagged frontmatter values on each render, and the schema
 * decides which field a row gets. An edit goes back into the state as a plain value, so the
 * summary and the rows stay in step.
 */
import { useState } from 'preact/hooks';
import type { PropertySchema } from '../../../../src/bridge/records/schema';
import type { FrontmatterValue, PropertyValue } from '../../../../src/bridge/records/vault';
import { PropertyRow } from '../../../../src/components/properties/PropertyRow';
import { PropertySummary } from '../../../../src/components/properties/PropertySummary';
import { propertyField } from '../../../../src/components/properties/propertyField';
import type { GallerySection } from '../section';

export const propertySections: readonly GallerySection[] = [{ title: 'Properties', Samples: Properties }];

const schema: PropertySchema = {
  properties: {
    sown: { type: 'date' },
    watered: { type: 'datetime' },
    tags: { type: 'tags' },
    plot: { type: 'link' },
    season: { type: 'select', options: ['spring', 'autumn'] },
    hardy: { type: 'checkbox' },
    id: { type: 'text', readonly: true },
  },
  inference: { order: ['checkbox', 'number', 'list', 'text'], date_pattern: '', datetime_pattern: '' },
};

/**
 * Several values test the schema on purpose: 'winter' is not among the season options, 'maybe' is
 * no boolean for the checkbox, and hours and variety have no schema entry, which leaves their type
 * to be inferred.
 */
const samples: Readonly<Record<string, PropertyValue>> = {
  sown: '2026-10-12',
  tags: ['garden', 'autumn'],
  plot: '[[Plot 14]]',
  hours: 3.5,
  watered: '2026-10-14 07:30',
  variety: 'Grandmother bean',
  season: 'winter',
  hardy: 'maybe',
  id: 'seed-0417',
};

/**
 * Tags a value by its JavaScript type alone, so a date stays text here and the schema has to say
 * more. Lists are wrapped item by item: ['garden'] becomes a list holding { t: 'text', v: 'garden'
 * }.
 */
function typed(value: PropertyValue): FrontmatterValue {
  // Has to be caught first: null matches none of the type checks below and would end up at
  // value.map.
  if (value === null) return { t: 'null' };
  if (typeof value === 'string') return { t: 'text', v: value };
  if (typeof value === 'number') return { t: 'number', v: value };
  return typeof value === 'boolean' ? { t: 'bool', v: value } : { t: 'list', v: value.map(typed) };
}

function Properties() {
  const [values, setValues] = useState(samples);
  const entries = Object.entries(values).map(([key, value]) => [key, typed(value)] as const);
  // Copies the object, so samples stays untouched and onExpand can restore it. Keys keep their
  // place, and so the rows keep their order.
  const write = (key: string, value: PropertyValue) => setValues({ ...values, [key]: value });
  return (
    <div class="gallery-flush">
      <PropertySummary
        entries={entries}
        schema={schema}
        isTask={false}
        diagnostics={[]}
        onExpand={() => setValues(samples)}
      />
      {entries.map(([key, value]) => (
        <PropertyRow
          key={key}
          {...propertyField(key, value, '', schema)}
          editable
          onWrite={(written) => {
            write(key, written);
            // No file stands behind the row, so there is no write that could be turned down.
            return true;
          }}
          onRemove={() => write(key, null)}
        />
      ))}
    </div>
  );
}
