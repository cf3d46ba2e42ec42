// Adds the softened light to the picture: it has no alpha, so nothing is covered.
#include "Glow.fxh"

pixel light { return texture(diffuse_tex, v_uv); }

technique Shader1 {
    pass p0 {
        vertex = flat;
        pixel = light;
        AlphaBlendEnable = true;
        SrcBlend = One;
        DestBlend = InvSrcAlpha;
        MipFilter[0] = None;
    }
}
