// What is brighter than the threshold.
#include "Glow.fxh"

param float threshold = 0.94;
param float strength = 0.4;

pixel bright {
    vec3 color = texture(diffuse_tex, v_uv).rgb;
    float light = max(color.r, max(color.g, color.b));
    return vec4(color * smoothstep(threshold, 1.0, light) * strength, 0);
}

technique Shader1 {
    pass p0 { vertex = flat; pixel = bright; MinFilter[0] = Point; MagFilter[0] = Point; MipFilter[0] = None; }
}
