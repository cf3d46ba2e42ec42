// Softens a picture of 256 x 256 texels by one step.
#include "Glow.fxh"

param int passes = 3; // each there and back again

pixel blur {
    const float texel = 1.0 / 256.0;
    vec4 sum = vec4(0);
    for (int x = -1; x <= 1; x++)
        for (int y = -1; y <= 1; y++) sum += texture(diffuse_tex, v_uv + vec2(x, y) * 1.5 * texel);
    return sum / 9.0;
}

technique Shader1 { pass p0 { vertex = flat; pixel = blur; } }
