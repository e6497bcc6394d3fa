import type { DirectionalLight, HemisphereLight, PerspectiveCamera, Scene, WebGLRenderer } from "three";
import type { Sound } from "../audio/types";
import type { DebugHandle } from "../debug/types";
import type { Game } from "../game/types";
import type { NetClient } from "../net/types";
import type { PostProcessing } from "../render/post/post-processing";
import type { RenderSettings } from "../render/settings";
import type { Effects } from "../render/types";
import type { Hud } from "../ui/types";
import type { World } from "../world/types";

/** Everything that lives as long as the page. Start-up fills it; frame loop and game start work on it. */
export interface AppContext {
  settings: RenderSettings;
  renderer: WebGLRenderer;
  scene: Scene;
  camera: PerspectiveCamera;
  sun: DirectionalLight;
  hemi: HemisphereLight;
  world: World;
  fx: Effects;
  sound: Sound;
  ui: Hud;
  post: PostProcessing;
  /** Resolves when the bodies that come as files are there, or never will be. Null from then on. */
  bodies: Promise<void> | null;
  net: NetClient | null;
  handle: DebugHandle;
  gpuName: string;
  /** Null until a character enters; a page runs one game. */
  game: Game | null;
  /** Everything runs but the drawing. Set by scripts and the performance test. */
  skipRender: boolean;
  /** The shadow map keeps its last picture. Set by the performance test. */
  holdShadow: boolean;
}
