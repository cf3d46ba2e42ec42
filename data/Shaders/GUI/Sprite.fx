#include "Quad.fxh"

technique Shader1 <RenderingPass = 150; RenderingSorting = 1> {
    pass p0 {
        vertex = flat;
        pixel = textured;
        AlphaBlendEnable = true;
        SrcBlend = SrcAlpha;
        DestBlend = InvSrcAlpha;
        SeparateAlphaBlendEnable = true;
        SrcBlendAlpha = One;
        DestBlendAlpha = InvSrcAlpha;
    }
}
