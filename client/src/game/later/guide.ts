import { feature } from "../../base/feature";
import type { Game } from "../game";
import type { DiaryState, GroundPoint } from "../types";

interface GuideStep {
  id: string;
  n: number;
  txt: (game: Game) => string;
}
interface Goal {
  id: string;
  nome: string;
  txt: string;
}

/** Until the first-steps guide and the goals diary speak. The seconds of play count from the first day. */
export const guideOps = feature({
  /** The point that the guide's arrow shows. */
  tutTarget: null as GroundPoint | null,

  tutActive(): boolean {
    return false;
  },
  tutStep(): GuideStep | null {
    return null;
  },
  tutText(): string {
    return "";
  },
  tutEvent(_event: string, _payload: Record<string, unknown> = {}, _n = 1): boolean {
    return false;
  },
  tutSkip(): void {},
  tutResume(): void {},
  tutTick(dt: number): void {
    this.state.playT = (this.state.playT ?? 0) + dt;
  },
  magoDica(_circle: number): void {},
  diario(): DiaryState {
    this.state.diario ??= { got: {} };
    return this.state.diario;
  },
  diarioShown(): boolean {
    return false;
  },
  diarioNext(): Goal | null {
    return null;
  },
  diarioText(_goal?: Goal | null): string {
    return "";
  },
  diarioCheck(_quiet = false): void {},
  diarioMark(_id: string, _quiet = false): boolean {
    return false;
  },
  diarioHide(_hide = true): void {},
});
