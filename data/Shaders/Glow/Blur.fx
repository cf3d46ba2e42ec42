// Softens a picture of 256 x 256 texels in one direction. A tap between two texels reads both.
#include "Glow.fxh"

param int passes = 1; // each across and down
param float2 direction = 1 0;

functions {
    vec4 Pair(vec2 at, float texels) {
        vec2 by = direction * (texels / 256.0);
        return texture(diffuse_tex, at - by) + texture(diffuse_tex, at + by);
    }
}

pixel blur { return texture(diffuse_tex, v_uv) * 0.156 + Pair(v_uv, 1.458) * 0.267 + Pair(v_uv, 3.404) * 0.155; }

technique Shader1 { pass p0 { vertex = flat; pixel = blur; MipFilter[0] = None; } }
