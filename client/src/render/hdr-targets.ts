/*
 * Builds a 4 by 4 half-float target on the renderer's own context, asks the driver whether it is
 * complete, and cleans up.
 */
import type { WebGLRenderer } from "three";

/** Whether the device can really draw into half-float targets; its promise alone proves nothing. */
export function hdrTargetsSupported(renderer: WebGLRenderer): boolean {
  try {
    const gl = renderer.getContext() as WebGL2RenderingContext;
    if (!(gl instanceof WebGL2RenderingContext)) return false;
    // Asking also switches the extension on: without one of them WebGL 2 cannot render to RGBA16F.
    if (!gl.getExtension("EXT_color_buffer_half_float") && !gl.getExtension("EXT_color_buffer_float")) return false;
    const texture = gl.createTexture();
    const buffer = gl.createFramebuffer();
    gl.bindTexture(gl.TEXTURE_2D, texture);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA16F, 4, 4, 0, gl.RGBA, gl.HALF_FLOAT, null);
    gl.bindFramebuffer(gl.FRAMEBUFFER, buffer);
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
    // Asked before unbinding, or the answer would be about the canvas.
    const complete = gl.checkFramebufferStatus(gl.FRAMEBUFFER) === gl.FRAMEBUFFER_COMPLETE;
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.deleteFramebuffer(buffer);
    gl.deleteTexture(texture);
    // three.js remembers what is bound, and the raw calls above went past it.
    renderer.resetState();
    return complete;
  } catch {
    return false;
  }
}
