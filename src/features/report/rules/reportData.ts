/** Somebody with an address, as a report shows them. */
export interface Person {
  contact: string;
  email: string;
  name: string;
  phone: string;
  city: string;
}

export interface ReportedTime {
  /** The number of the task. */
  taskId: string;
  date: string;
  initials: string;
  comment: string;
  type: string;
  startTime: string;
  endTime: string;
  duration: string;
}

export interface ReportedProduct {
  productNumber: string;
  description: string;
  quantity: string;
  unit: string;
}

export interface ReportedTask {
  number: string;
  comment: string;
}

export interface ReportedReading {
  /** The id of the measuring point. */
  id: string;
  description: string;
  /** With its unit. */
  value: string;
  limits: string;
}

/** Everything that a report shows. All numbers and dates are already written out. */
export interface ReportData {
  orderId: string;
  externalId: string;
  /** The day on which the report is made. */
  date: string;
  technicianDetails: { name: string };
  contactDetails: Person;
  customerDetails: Person & { address: string };
  asset: { description: string; assetId: string };
  assetLocation: { description: string; assetId: string };
  comments: string[];
  productConfirmations: ReportedProduct[];
  timeConfirmations: ReportedTime[];
  measuringDefinitions: ReportedReading[];
  followUpTasks: ReportedTask[];
  emailAddresses: { to: string; cc: string[] };
}

/** Data URLs of drawn signatures; empty if nobody has signed. */
export interface Signatures {
  customer: string;
  technician: string;
}
