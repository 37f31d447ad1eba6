/** The numbers of the states that lead somewhere; in all others the backend is at work. */
export const OrderStatus = { create: 100, pay: 200, cancel: 400, close: 600 } as const;
