// The states that hold wherever an effect asks for no others.
technique Init {
    pass p0 {
        vertex = null;
        pixel = null;
        ZEnable = false;
        ZWriteEnable = false;
        ZFunc = LessEqual;
        FillMode = Solid;
        CullMode = None;
        ColorWriteEnable = 15;
        ScissorTestEnable = false;
        DepthBias = 0;
        SlopeScaleDepthBias = 0;
        StencilEnable = false;
        StencilFail = Keep;
        StencilZFail = Keep;
        StencilPass = Keep;
        StencilFunc = Always;
        StencilRef = 0;
        StencilMask = 0xFFFFFFFF;
        StencilWriteMask = 0xFFFFFFFF;
        AlphaTestEnable = false;
        AlphaFunc = Always;
        AlphaRef = 0;
        AlphaBlendEnable = false;
        SrcBlend = SrcAlpha;
        DestBlend = InvSrcAlpha;
        BlendOp = Add;
        SeparateAlphaBlendEnable = false;
        SrcBlendAlpha = One;
        DestBlendAlpha = Zero;
        BlendOpAlpha = Add;
        TextureFactor = 0xFFFFFFFF;

        AddressU[0] = Clamp; AddressV[0] = Clamp; BorderColor[0] = 0;
        MinFilter[0] = Linear; MagFilter[0] = Linear; MipFilter[0] = Linear; MipMapLodBias[0] = 0;
        ColorOp[0] = Modulate; ColorArg1[0] = Texture; ColorArg2[0] = Current;
        AlphaOp[0] = Modulate; AlphaArg1[0] = Texture; AlphaArg2[0] = Current;

        AddressU[1] = Clamp; AddressV[1] = Clamp; BorderColor[1] = 0;
        MinFilter[1] = Linear; MagFilter[1] = Linear; MipFilter[1] = Linear; MipMapLodBias[1] = 0;
        ColorOp[1] = Disable; ColorArg1[1] = Texture; ColorArg2[1] = Current;
        AlphaOp[1] = Disable; AlphaArg1[1] = Texture; AlphaArg2[1] = Current;
    }
}
