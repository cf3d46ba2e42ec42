// Adds the softened light to the picture.
#include "Glow.fxh"

param float strength = 0.6;

pixel light { return vec4(texture(diffuse_tex, v_uv).rgb * strength, 0); }

technique Shader1 {
    pass p0 {
        vertex = flat;
        pixel = light;
        AlphaBlendEnable = true;
        SrcBlend = One;
        DestBlend = One;
    }
}
