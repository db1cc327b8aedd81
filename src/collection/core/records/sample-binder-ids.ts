/** The binders that a visitor is shown. Everyone may read them. */
export const SAMPLE_BINDER_IDS = [
  '88312b65-e51d-4e59-a84f-c13dbf7b9c33',
  '2e11addc-b3e7-4b30-971a-fccab4585219',
] as const;
