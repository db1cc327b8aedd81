export const NAMELESS_STEP_MESSAGE =
  "All the steps should have the 'tourStep' property set with a custom name.";

/** A step has no name, or a name is not in the tour's list. */
export class TourConfigError extends Error {
  override readonly name = 'TourConfigError';
}

/** The tour was moved before its first or past its last step. */
export class TourRangeError extends Error {
  override readonly name = 'TourRangeError';
}

/** The element of a step is not on the page. */
export class TourStepNotFoundError extends Error {
  override readonly name = 'TourStepNotFoundError';
}
