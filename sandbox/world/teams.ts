/** People who walk a route together. */
export interface Team {
  id: string;
  name: string;
  routeId: string;
  memberIds: readonly string[];
}

export interface TeamWorld {
  teams: Team[];
}
