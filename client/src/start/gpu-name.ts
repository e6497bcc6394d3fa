import type { WebGLRenderer } from "three";

/** Cuts a driver's own text down to maker and model. */
export const shortGpuName = (text: string): string =>
  text
    .replace(/^ANGLE \((.*)\)$/s, "$1")
    .replace(/ *\(0x[0-9a-f]+\)/gi, "")
    .replace(/, (OpenGL ES|Vulkan|OpenGL)[^,]*$/, "")
    .slice(0, 48);

/** Whether a processor does the work of a graphics card. */
export const drawsInSoftware = (gpu: string): boolean =>
  /swiftshader|llvmpipe|softpipe|basic render|software/i.test(gpu);

export function gpuName(renderer: WebGLRenderer): string {
  try {
    const gl = renderer.getContext();
    const info = gl.getExtension("WEBGL_debug_renderer_info");
    return shortGpuName(String(gl.getParameter(info ? info.UNMASKED_RENDERER_WEBGL : gl.RENDERER)));
  } catch {
    return "?";
  }
}
