const branches = ['2', '4', '8', '16', '32', '64', '128', 'X'];
const ratios = ['1_99', '2_98', '3_97', '5_95', '7_93', '10_90', '15_85', '20_80', '25_75', '30_70', '35_65'];
const evenRatios = ['40_60', '45_55', '50_50', 'X'];

/** Icon names by the number that instruments give an OTDR event type. Add new types at the end, and move none. */
const iconNames: readonly string[] = [
  'Unknown',
  'FiberEnd',
  'Slope',
  'Splice',
  'Bend',
  'Reflectance',
  'ConnectorOtdr',
  'Launch_Cable',
  'Receive_Cable',
  'Ghost',
  'Jumper',
  'Orl',
  'Splitter',
  'First_Connect',
  'Merged_Event',
  'Refl_Bend',
  'Demux',
  'HCF_Adaptor_S2H',
  'HCF_Adaptor_H2S',
  'FiberEnd_Splitter_2_N',
  'Ont_Detected',
  'Ont_Failed',
  'Cascaded_Std_Splitter_L',
  'Cascaded_Std_Splitter_N',
  'Cascaded_UB_Splitter_N',
  'Merged_Event_Splitter_N',
  'Unbalanced_Splitter_Discover_L',
  'Unbalanced_Splitter_Discover_N',
  'Splitter_Bend_L',
  'Splitter_Bend_N',
  'Splitter_Downstream',
  'Splitter_Upstream',
  'Splitter_Upstream_Absent',
  'Splitter_Upstream_Uncertain',
  'Splitter_Upstream_Warning',
  'Connect_Absent_ATT',
  'Expended_Beam_MM',
  'Grouped',
  'Event_Uncertain',
  'Event_Absent',
  'Event_Demux_Colored',
  ...['L', 'N'].flatMap((side) => [
    ...['1', '2'].flatMap((inputs) => branches.map((outputs) => `Splitter_${inputs}_${outputs}_${side}`)),
    ...[...ratios, ...evenRatios].map((ratio) => `Unbalanced_Splitter_${side}_${ratio}`),
  ]),
];

/** Returns the icon name of a numeric OTDR event type, or undefined for a number that no instrument uses. */
export const lookupIconNameById = (id: number): string | undefined => iconNames[id];
