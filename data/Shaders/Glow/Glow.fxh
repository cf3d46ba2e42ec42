param matrix  wvp : WorldViewProjection;
param texture diffuse_tex;

vertex flat {
    v_color = a_color;
    v_uv = a_uv;
    return wvp * vec4(a_pos, 1);
}
