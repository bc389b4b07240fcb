import { fiberEndNames, LINK_LOSS_SENTINEL } from '#cdm';

/** The kinds of events that have an icon, and their English names, which screens and reports translate. */
export const eventNames: Readonly<Record<string, string>> = {
  FiberEnd: 'Fiber End',
  Slope: 'Slope',
  Splice: 'Splice',
  Bend: 'Bend',
  Reflectance: 'Connector',
  ConnectorOtdr: 'OTDR Connector',
  Launch_Cable: 'Launch Cable',
  Receive_Cable: 'Receive Cable',
  Ghost: 'Ghost Reflection',
  Jumper: 'Jumper',
  Orl: 'ORL',
  Splitter: 'Splitter',
  First_Connect: 'First Connector',
  Merged_Event: 'Merged Event',
  Refl_Bend: 'Bend on connector',
  Demux: 'Mux/Demux',
  Unknown: 'Unknown Event',
  HCF_Adaptor_S2H: 'HCF Adaptor (SMF → HCF)',
  HCF_Adaptor_H2S: 'HCF Adaptor (HCF → SMF)',
  FiberEnd_Splitter_2_N: 'Fiber End (Splitter)',
  Ont_Detected: 'ONT Detected',
  Ont_Failed: 'ONT Failed',
};

/** How documents spell event types, by icon. Only exact texts count: "fiber end" in small letters doesn't. */
const spellings: Readonly<Record<string, readonly string[]>> = {
  FiberEnd: fiberEndNames,
  Slope: ['slope', 'SLOPE'],
  Splice: [
    'Mech_Splice',
    'MechSplice',
    'splice',
    'SPLICE',
    'loss',
    'LOSS',
    'non-reflective',
    'Non-Reflective',
    'NON_REFLECTIVE',
    'Non_Reflective_Event',
    'Mech. Splice',
    'Fusion Splice',
    'Low-Loss Splice',
  ],
  Bend: ['bend', 'BEND', 'neg_loss', 'gainer', 'Gainer', 'GAINER'],
  Reflectance: [
    'reflectance',
    'REFLECTANCE',
    'REFLECTION',
    'reflection',
    'Reflection',
    'reflective',
    'Reflective',
    'REFLECTIVE',
    'Reflective_Event',
  ],
  ConnectorOtdr: ['Connector', 'connector', 'CONNECTOR'],
  Launch_Cable: ['LaunchCable', 'launch_cable', 'Start', 'START', 'start', 'Trace Start', 'Link'],
  Receive_Cable: ['ReceiveCable', 'EndCable', 'End_Cable', 'receive_cable', 'End Connector', 'End Link'],
  Ghost: ['Fantome', 'ghost', 'Ghost', 'GHOST'],
  Jumper: ['jumper', 'JUMPER'],
  Orl: ['orl', 'ORL'],
  Splitter: ['splitter', 'SPLITTER'],
  First_Connect: ['First_Connector', 'first_connect', 'Launch Connector', 'First Connector'],
  Merged_Event: ['First_Merged_Event', 'Medium_Merged_Event', 'Last_Merged_Event', 'Grouped Event'],
  Unknown: [
    'undetermined',
    'Undetermined',
    'UNDETERMINED',
    'Marker',
    'NonApplicable',
    'NonMesure',
    'Splitter_Last_Event',
    'Splitter_Last_Event_Wrong_Position',
    'Splitter_X_L',
    'Splitter_X_N',
    'Wall_Jack',
  ],
  HCF_Adaptor_S2H: ['HCF-ADAPTER'],
  FiberEnd_Splitter_2_N: ['FIberEnd_Splitter_2_N'],
  Ont_Detected: ['ONT_Detected'],
  Ont_Failed: ['ONT_Failed'],
  Cascaded_Std_Splitter_N: ['Cascaded_Std_Splitter'],
  Cascaded_UB_Splitter_N: ['Cascaded_UB_Splitter'],
  Merged_Event_Splitter_N: ['Merged_Event_Splitter'],
  Unbalanced_Splitter_Discover_L: ['Splitter_Unbalanced_Discover_L'],
  Unbalanced_Splitter_Discover_N: ['Splitter_Unbalanced_Discover_N'],
  Event_Uncertain: ['Splitter_Uncertain_N'],
  Event_Absent: ['Splitter_Absent_N'],
};
const iconOfSpelling = new Map(
  Object.entries(spellings).flatMap(([icon, names]) => names.map((name) => [name, icon] as const)),
);

/** The values that decide which icon an event gets. Older and newer documents have different names for them. */
export interface EventKind {
  readonly EventType?: unknown;
  readonly eventType?: unknown;
  readonly type?: unknown;
  readonly EventNature?: unknown;
  readonly eventNature?: unknown;
  readonly ReflectionLoss?: unknown;
  readonly reflectancedB?: unknown;
  readonly Spliceloss?: unknown;
  readonly loss?: unknown;
  readonly lossdB?: unknown;
}

/** Returns the icon of a stored event type. A type that isn't in `spellings` is already the name of an icon. */
export function normalizeEventTypeName(eventType: string | null | undefined): string {
  if (!eventType) return 'Unknown';
  const name = eventType.replace(/(-white)+$/, '').replace(/^Semi_(?=Splitter)/, '');
  return iconOfSpelling.get(name) ?? name;
}

/** These types say who classified an event, not what it is. */
const isClassification = (name: string) => ['AUTO', 'USER', 'auto', 'user'].includes(name);

const text = (value: unknown) => (value ? String(value) : undefined);

/** Returns the icon of an event: by its type, or by what was measured there if the type doesn't say what it is. */
export function resolveEventIconName(event: EventKind, index: number, totalEvents: number): string {
  const name = normalizeEventTypeName(text(event.EventType) ?? text(event.eventType) ?? text(event.type));
  return isClassification(name) ? inferEventIconFromProperties(event, index, totalEvents) : name;
}

/** A larger loss or gain than this is an adapter between solid and hollow fibre. Splices lose less. */
const MIN_ADAPTER_LOSS_DB = 5;

export function inferEventIconFromProperties(event: EventKind, index: number, totalEvents: number): string {
  const nature = text(event.EventNature) ?? text(event.eventNature);
  if (nature) {
    const name = nature === 'GAIN' ? 'Bend' : normalizeEventTypeName(nature);
    if (!isClassification(name)) return name;
  }
  const reflectance = event.ReflectionLoss ?? event.reflectancedB;
  const isReflective = reflectance !== 0 && measured(reflectance) !== undefined;
  const lossDb = measured(event.Spliceloss ?? event.loss ?? event.lossdB);
  if (index === 0) return isReflective ? 'First_Connect' : 'Launch_Cable';
  if (index === totalEvents - 1) return isReflective ? 'Receive_Cable' : 'FiberEnd';
  if (lossDb !== undefined && Math.abs(lossDb) > MIN_ADAPTER_LOSS_DB)
    return lossDb > 0 ? 'HCF_Adaptor_S2H' : 'HCF_Adaptor_H2S';
  if (isReflective) return 'Reflectance';
  return lossDb === undefined ? 'ConnectorOtdr' : 'Splice';
}

/** Returns a stored value as a number; undefined when it was not measured. */
function measured(value: unknown): number | undefined {
  const number = value === LINK_LOSS_SENTINEL ? NaN : parseFloat(String(value));
  return Number.isNaN(number) ? undefined : number;
}
