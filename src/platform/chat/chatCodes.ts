/** Result codes that the app handles. All others count as "refused". */
export const chatCode = {
  success: 0,
  notLoggedIn: 6004,
  kickedOffline: 6208,
  signatureExpired: 70001,
  /** No connection to the service. */
  unreachable: 9508,
  /** The phone's storage is full or broken. */
  notStored: 9001,
  /** The phone can't open the picture that it should send. */
  unreadablePicture: 9002,
} as const;

export type ChatCodeKind =
  | 'success'
  /** Retry later. */
  | 'unreachable'
  | 'notLoggedIn'
  | 'signatureRefused'
  | 'thrownOut'
  | 'accountRefused'
  /** Don't retry. */
  | 'refused';

const codesOfKinds: readonly (readonly [ChatCodeKind, readonly number[]])[] = [
  ['success', [chatCode.success]],
  [
    'unreachable',
    [9506, 9507, 9508, 9509, 9510, 9511, 9512, 9513, 9518, 9519, 9520, 9521, 9523, 9524, 9525],
  ],
  ['notLoggedIn', [chatCode.notLoggedIn]],
  ['signatureRefused', [6026, 6206, 70001, 70003, 70005, 70009]],
  ['thrownOut', [chatCode.kickedOffline]],
  ['accountRefused', [70014, 70051, 70107, 70114]],
];

export function kindOfChatCode(code: number): ChatCodeKind {
  return codesOfKinds.find(([, codes]) => codes.includes(code))?.[0] ?? 'refused';
}
