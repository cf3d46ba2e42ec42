#include "Quad.fxh"

technique Shader1 <RenderingPass = 150; RenderingSorting = 1> {
    pass p0 {
        vertex = flat;
        pixel = textured;
        AlphaBlendEnable = true;
        SrcBlend = SrcAlpha;
        DestBlend = One;
        SeparateAlphaBlendEnable = true;
        SrcBlendAlpha = Zero;
        DestBlendAlpha = One;
    }
}
