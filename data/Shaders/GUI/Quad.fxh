// Flat pictures in the colours of their vertices.
param matrix  wvp : WorldViewProjection;
param texture diffuse_tex;
param float4  tint = 1 1 1 1;

vertex flat {
    v_color = a_color * tint;
    v_uv = a_uv;
    return wvp * vec4(a_pos, 1);
}

pixel textured { return texture(diffuse_tex, v_uv) * v_color; }
pixel solid { return v_color; }
