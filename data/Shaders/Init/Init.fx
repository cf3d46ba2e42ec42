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
        StencilEnable = false;
        AlphaTestEnable = false;
        AlphaBlendEnable = false;
        SrcBlend = SrcAlpha;
        DestBlend = InvSrcAlpha;
        BlendOp = Add;
        SeparateAlphaBlendEnable = false;
        AddressU[0] = Clamp;
        AddressV[0] = Clamp;
        MinFilter[0] = Linear;
        MagFilter[0] = Linear;
        MipFilter[0] = Linear;
        AddressU[1] = Clamp;
        AddressV[1] = Clamp;
        MinFilter[1] = Linear;
        MagFilter[1] = Linear;
        MipFilter[1] = Linear;
    }
}
