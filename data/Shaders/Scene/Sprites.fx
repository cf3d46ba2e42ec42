// Pictures with multiplied alpha. The second colour is light that is added; its alpha turns the whole picture into light.
param matrix wvp;
param texture sheet;

varying float4 glow;

vertex place {
    v_color = a_color;
    v_uv = a_uv;
    glow = a_specular;
    return wvp * vec4(a_pos, 1);
}

pixel sprite {
    vec4 picture = texture(sheet, v_uv);
    return vec4(picture.rgb * v_color.rgb + glow.rgb * picture.a, picture.a * (1 - glow.a)) * v_color.a;
}

// The painter sets the filters, as the player has chosen them.
technique Shader2 {
    pass sprite {
        vertex = place;
        pixel = sprite;
        ZEnable = false;
        ZWriteEnable = false;
        CullMode = None;
        AlphaTestEnable = false;
        AlphaBlendEnable = true;
        SrcBlend = One;
        DestBlend = InvSrcAlpha;
        AddressU[0] = Clamp;
        AddressV[0] = Clamp;
    }
    pass solidTiles {
        vertex = place;
        pixel = sprite;
        ZEnable = false;
        ZWriteEnable = false;
        CullMode = None;
        AlphaTestEnable = false;
        AlphaBlendEnable = false;
        SrcBlend = One;
        DestBlend = InvSrcAlpha;
        AddressU[0] = Wrap;
        AddressV[0] = Wrap;
    }
    pass tiles {
        vertex = place;
        pixel = sprite;
        ZEnable = false;
        ZWriteEnable = false;
        CullMode = None;
        AlphaTestEnable = false;
        AlphaBlendEnable = true;
        SrcBlend = One;
        DestBlend = InvSrcAlpha;
        AddressU[0] = Wrap;
        AddressV[0] = Wrap;
    }
}
