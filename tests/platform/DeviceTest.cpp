/*
 * Draws through the Direct3D 9 interface onto a back buffer of 64 by 48 pixels and compares what
 * is read back with the results worked out from Direct3D's rules. The fixture supplies the device
 * and helpers for clearing, drawing quads and reading pixels. Most tests set states, draw one quad
 * and look at a few pixels; others check buffers, copies, the loss of the device and the release
 * of its memory.
 */
#include "tests/platform/TestDevice.h"

#include <SDL.h>

namespace Kesk::Tests {

TEST_F(DeviceTest, CopiesTexelsExactlyWithTheTopRowFirst) {
    std::vector<uint32_t> texels(64 * 48);
    // The shift is done before the OR, so each texel is opaque with a scattered color: number 1
    // becomes 0xFF9E3779. Neighbors differ clearly, and a flipped, shifted or filtered picture
    // cannot pass.
    for (uint32_t i = 0; i < texels.size(); ++i) texels[i] = 0xFF000000 | i * 2654435761u >> 8;
    device.SetTexture(0, MakeTexture(64, 48, texels).Get());
    Clear(0);
    DrawQuad({0, 0, 64, 48});
    EXPECT_EQ(texels, backBuffer->ReadPixels());
}

using States = std::vector<std::pair<D3DRENDERSTATETYPE, uint32_t>>;

// What a half transparent, reddish quad at depth 0.5 does to a grey picture.
TEST_F(DeviceTest, FollowsRenderStates) {
    constexpr uint32_t ground = 0xFF808080, quad = 0x80FF4000;
    // The quad's alpha is 128, just enough for GREATEREQUAL and too little for GREATER. Alpha
    // blending gives red 255 * 0.5 + 128 * 0.5 = 0xC0; REVSUBTRACT takes the quad from the ground,
    // so red ends at 0 and green at 0x80 - 0x40. The write mask 1 | 4 lets red and blue through
    // and keeps green and alpha of the ground.
    const std::pair<States, uint32_t> cases[] = {
        {{}, quad},
        {{{D3DRS_CULLMODE, D3DCULL_CW}}, ground},
        {{{D3DRS_ZFUNC, D3DCMP_GREATER}}, ground},
        {{{D3DRS_ZFUNC, D3DCMP_GREATER}, {D3DRS_ZENABLE, 0}}, quad},
        {{{D3DRS_ALPHATESTENABLE, 1}, {D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL}, {D3DRS_ALPHAREF, 128}}, quad},
        {{{D3DRS_ALPHATESTENABLE, 1}, {D3DRS_ALPHAFUNC, D3DCMP_GREATER}, {D3DRS_ALPHAREF, 128}}, ground},
        {{{D3DRS_ALPHABLENDENABLE, 1}, {D3DRS_SRCBLEND, D3DBLEND_SRCALPHA}, {D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA}},
            0xBFC06040},
        {{{D3DRS_ALPHABLENDENABLE, 1}, {D3DRS_DESTBLEND, D3DBLEND_ONE}, {D3DRS_BLENDOP, D3DBLENDOP_REVSUBTRACT}},
            0x7F004080},
        {{{D3DRS_ALPHABLENDENABLE, 1}, {D3DRS_DESTBLEND, D3DBLEND_ONE}, {D3DRS_SEPARATEALPHABLENDENABLE, 1},
             {D3DRS_DESTBLENDALPHA, D3DBLEND_ZERO}},
            0x80FFC080},
        {{{D3DRS_COLORWRITEENABLE, 1 | 4}}, 0xFFFF8000},
        {{{D3DRS_SCISSORTESTENABLE, 1}}, ground},
    };
    // The rectangle has no effect until the last case turns the scissor test on; the pixel looked
    // at lies outside it.
    device.SetScissorRect({0, 0, 4, 4});
    for (int number = 0; const auto& [states, expected] : cases) {
        SCOPED_TRACE(number++);
        D3DPRESENT_PARAMETERS parameters;
        // Reset puts the render states back to their defaults, so no case inherits those of the
        // one before.
        device.Reset(parameters);
        Clear(ground);
        for (auto [state, value] : states) device.SetRenderState(state, value);
        DrawQuad({0, 0, 64, 48}, quad, 0.5f);
        EXPECT_TRUE(IsNear(expected, GetPixel(32, 24))) << std::hex << GetPixel(32, 24);
    }
}

TEST_F(DeviceTest, SamplesSoftenAnEdge) {
    for (int samples : {4, 0}) {
        D3DPRESENT_PARAMETERS parameters;
        parameters.MultiSampleType = samples;
        device.Reset(parameters);
        Clear(0xFF000000);
        DrawQuad({0, 0, 10.5f, 48}, 0xFF0000FF);
        // The target is fetched anew, since Reset replaces the back buffer.
        std::vector<uint32_t> pixels = device.GetRenderTarget()->ReadPixels();
        EXPECT_EQ(pixels[64 + 5], 0xFF0000FF);
        // The quad ends in the middle of pixel 10. With four samples half of them are hit, which
        // gives blue 0x80; without them the pixel is either covered or not.
        EXPECT_EQ(IsNear(0xFF000080, pixels[64 + 10]), samples > 0) << std::hex << pixels[64 + 10];
    }
}

TEST_F(DeviceTest, StencilKeepsDrawsInside) {
    device.Clear(D3DCLEAR_TARGET | D3DCLEAR_STENCIL, 0, 1, 0);
    device.SetRenderState(D3DRS_STENCILENABLE, 1);
    device.SetRenderState(D3DRS_STENCILPASS, D3DSTENCILOP_REPLACE);
    device.SetRenderState(D3DRS_STENCILREF, 1);
    // The first quad only marks the left half in the stencil with 1 and must leave no color. The
    // second covers everything but passes just where that mark stands, so the edge falls between
    // columns 31 and 32.
    device.SetRenderState(D3DRS_COLORWRITEENABLE, 0);
    DrawQuad({0, 0, 32, 48});
    device.SetRenderState(D3DRS_STENCILFUNC, D3DCMP_EQUAL);
    device.SetRenderState(D3DRS_COLORWRITEENABLE, 15);
    DrawQuad({0, 0, 64, 48}, 0xFF00FF00);
    EXPECT_EQ(0xFF00FF00, GetPixel(31, 10));
    EXPECT_EQ(0u, GetPixel(32, 10));
}

TEST_F(DeviceTest, TextureStagesJoinColors) {
    device.SetTexture(0, MakeTexture(1, 1, {0x80402010}).Get());
    device.SetRenderState(D3DRS_TEXTUREFACTOR, 0xFF0000FF);
    // Only the color operation changes, so alpha stays the texture's 0x80 until the stage is
    // disabled and the vertex color passes whole. For MODULATE red is 0x40 * 0x80 / 0xFF = 0x20,
    // which MODULATE2X doubles to 0x40. ADD stops at 0xFF instead of wrapping.
    struct {
        uint32_t operation, second, expected;
    } cases[] = {
        {D3DTOP_MODULATE, D3DTA_DIFFUSE, 0x80202010},
        {D3DTOP_MODULATE2X, D3DTA_DIFFUSE, 0x80404020},
        {D3DTOP_ADD, D3DTA_TFACTOR, 0x804020FF},
        {D3DTOP_SELECTARG2, D3DTA_DIFFUSE, 0x8080FFFF},
        {D3DTOP_DISABLE, D3DTA_DIFFUSE, 0xFF80FFFF},
    };
    for (auto [operation, second, expected] : cases) {
        device.SetTextureStageState(0, D3DTSS_COLOROP, operation);
        device.SetTextureStageState(0, D3DTSS_COLORARG2, second);
        DrawQuad({0, 0, 64, 48}, 0xFF80FFFF);
        EXPECT_TRUE(IsNear(expected, GetPixel(5, 5))) << operation << " gives " << std::hex << GetPixel(5, 5);
    }
}

TEST_F(DeviceTest, StagesReadTheirOwnTextures) {
    device.SetTexture(0, MakeTexture(1, 1, {0xFFFF0000}).Get());
    device.SetTexture(1, MakeTexture(1, 1, {0xFF0000FF}).Get());
    // Stage 1 is off by default, and its texture counts once an operation is set. Red from stage 0
    // plus blue from stage 1 gives magenta.
    for (auto state : {D3DTSS_COLOROP, D3DTSS_ALPHAOP}) device.SetTextureStageState(1, state, D3DTOP_ADD);
    DrawQuad({0, 0, 64, 48});
    EXPECT_EQ(0xFFFF00FF, GetPixel(5, 5));
}

TEST_F(DeviceTest, ClearStaysInTheViewport) {
    Clear(0xFF000000);
    // The viewport is x, y, width and height, so it covers columns 10 to 39 and rows 20 to 29; the
    // pixels checked lie on both sides of its borders.
    device.SetViewport({10, 20, 30, 10});
    Clear(0xFFFFFFFF);
    EXPECT_EQ(0xFF000000, GetPixel(9, 20));
    EXPECT_EQ(0xFFFFFFFF, GetPixel(10, 20));
    EXPECT_EQ(0xFFFFFFFF, GetPixel(39, 29));
    EXPECT_EQ(0xFF000000, GetPixel(39, 30));
}

// Several formats share a buffer, so vertices begin anywhere.
TEST_F(DeviceTest, DrawsFromAnyPlaceOfABuffer) {
    struct Small {
        float x, y, z;
        uint32_t color;
    };
    const Small corners[] = {
        {0, 0, 0, 0xFF00FF00}, {64, 0, 0, 0xFF00FF00}, {0, 48, 0, 0xFF00FF00}, {64, 48, 0, 0xFF00FF00}};
    // The draw starts at index 2, which skips both nines. They would point at vertices that were
    // never filled.
    const uint16_t order[] = {9, 9, 0, 1, 2, 2, 1, 3};
    com_ptr<IDirect3DBuffer9> vertices = device.CreateBuffer(1000, D3DUSAGE_DYNAMIC);
    com_ptr<IDirect3DBuffer9> indices = device.CreateBuffer(sizeof order);
    // The stream begins at byte 24 and the draw adds a base vertex of 1, which is 16 bytes. Index
    // 0 therefore means byte 40, where the corners are written.
    std::ranges::copy(corners, static_cast<Small*>(vertices->Lock(24 + 16, sizeof corners, D3DLOCK_NOOVERWRITE)));
    vertices->Unlock();
    std::ranges::copy(order, static_cast<uint16_t*>(indices->Lock(0, sizeof order)));
    indices->Unlock();

    Clear(0);
    device.SetFVF(D3DFVF_XYZ | D3DFVF_DIFFUSE);
    device.SetStreamSource(vertices, 24, sizeof(Small));
    device.SetIndices(indices);
    EXPECT_EQ(D3D_OK, device.DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 1, 2, 2));
    EXPECT_EQ(0xFF00FF00, GetPixel(0, 0));
    EXPECT_EQ(0xFF00FF00, GetPixel(63, 47));

    // A range past the end, here 990 + 20 of 1000 bytes, yields no pointer.
    EXPECT_EQ(nullptr, vertices->Lock(990, 20));
}

TEST_F(DeviceTest, TargetsAreReadAndCopied) {
    auto target = device.CreateTexture(32, 24, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT);
    auto copy = device.CreateTexture(32, 24, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_SYSTEMMEM);
    Clear(0xFF0000FF);
    DrawQuad({0, 0, 64, 24}, 0xFFFF0000);
    // The copy halves the picture, so the border between red and blue moves from row 24 to row 12.
    EXPECT_EQ(D3D_OK, device.StretchRect(*backBuffer, *target, D3DTEXF_NONE));
    EXPECT_EQ(D3D_OK, device.GetRenderTargetData(*target, *copy));
    auto texels = static_cast<const uint32_t*>(copy->LockRect(0, D3DLOCK_READONLY).pBits);
    EXPECT_EQ(0xFFFF0000, texels[0]);
    EXPECT_EQ(0xFF0000FF, texels[12 * 32]);
    DrawQuad({0, 0, 64, 24}, 0xFF00FF00);
    EXPECT_EQ(0xFF00FF00, GetPixel(0, 0)) << "what is drawn next goes where it went before";

    // A render target in default memory cannot be locked and has to go through
    // GetRenderTargetData. That call needs equal sizes, and SetRenderTarget refuses a texture made
    // without the render target usage.
    EXPECT_EQ(nullptr, target->LockRect(0).pBits);
    EXPECT_EQ(D3DERR_INVALIDCALL, device.GetRenderTargetData(*backBuffer, *copy));
    EXPECT_EQ(D3DERR_INVALIDCALL, device.SetRenderTarget(copy));
}

TEST_F(DeviceTest, EnlargesATextureSharplyOrSoftly) {
    device.SetTexture(0, MakeTexture(2, 1, {0xFF000000, 0xFFFFFFFF}).Get());
    // The two texel centers fall on x = 16 and x = 48. Pixel 28 has its center at 28.5, still
    // within the black texel, but linear filtering mixes in (28.5 - 16) / 32 = 39 percent white,
    // close to 0x60.
    for (auto [filter, color] : {std::pair{D3DTEXF_POINT, 0xFF000000}, {D3DTEXF_LINEAR, 0xFF606060}}) {
        device.SetSamplerState(0, D3DSAMP_MAGFILTER, filter);
        DrawQuad({0, 0, 64, 48});
        EXPECT_TRUE(IsNear(color, GetPixel(28, 24), 8)) << std::hex << GetPixel(28, 24);
    }
}

TEST_F(DeviceTest, SendsNothingTwice) {
    Clear(0);
    DrawQuad({0, 0, 1, 1});
    int states = device.GetStatistics().states;
    // All three calls set what is already in force, so none may count as a change.
    device.SetRenderState(D3DRS_ZENABLE, 1);
    device.SetTexture(0, nullptr);
    device.SetViewport(D3DVIEWPORT9(device.GetViewport()));
    // The comparison comes after a draw, so that states held back until drawing are counted as
    // well.
    device.DrawPrimitive(D3DPT_TRIANGLEFAN, 0, 2);
    EXPECT_EQ(states, device.GetStatistics().states);
}

TEST_F(DeviceTest, ALostDeviceForgetsDefaultMemoryOnly) {
    auto target = device.CreateTexture(4, 4, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT);
    com_ptr<IDirect3DTexture9> managed = MakeTexture(1, 1, {0xFF123456});
    device.SetRenderTarget(target);
    device.SetDepthStencilSurface(nullptr);
    device.Clear(D3DCLEAR_TARGET, 0xFFFFFFFF, 1, 0);

    D3DPRESENT_PARAMETERS parameters;
    // While the device is lost, Reset and Present both fail. Reset works only after the state has
    // moved on to DEVICENOTRESET.
    device.SimulateLoss(D3DERR_DEVICELOST);
    EXPECT_EQ(D3DERR_DEVICELOST, device.TestCooperativeLevel());
    EXPECT_EQ(D3DERR_DEVICELOST, device.Reset(parameters));
    EXPECT_EQ(D3DERR_DEVICELOST, device.Present());
    device.SimulateLoss(D3DERR_DEVICENOTRESET);
    EXPECT_EQ(D3D_OK, device.Reset(parameters));
    EXPECT_EQ(D3D_OK, device.TestCooperativeLevel());
    EXPECT_EQ(D3D_OK, device.Present());
    // Reset fills in the size that the caller left open.
    EXPECT_EQ(64, parameters.BackBufferWidth);

    // The target was white before the loss and has to be filled again by its owner; the managed
    // texture comes back with its content.
    EXPECT_EQ(0u, GetPixel(*target, 0, 0));
    EXPECT_EQ(0xFF123456, GetPixel(*managed, 0, 0));
}

// These checks depend on the machine: they need a graphics card and a display that offers 1024 by
// 768.
TEST_F(DeviceTest, TheCardHasWhatTheEngineNeeds) {
    com_ptr<IDirect3D9> direct3D = Direct3DCreate9();
    EXPECT_TRUE(direct3D->CheckDeviceType(D3DFMT_X8R8G8B8, D3DFMT_A8R8G8B8, false));
    EXPECT_TRUE(direct3D->CheckDeviceFormat(D3DFMT_X8R8G8B8, D3DFMT_D24S8));
    EXPECT_GE(direct3D->GetDeviceCaps().MaxTextureWidth, 1024);
    EXPECT_FALSE(direct3D->GetAdapterIdentifier().Description.empty());
    EXPECT_NE(direct3D->GetAdapterIdentifier().VendorId, 0u);
    EXPECT_NE(direct3D->GetAdapterIdentifier().DriverVersion, 0u);
    auto modes = direct3D->GetAdapterModes(D3DFMT_X8R8G8B8);
    EXPECT_TRUE(std::ranges::any_of(modes, [](auto& mode) { return mode.Width == 1024 && mode.Height == 768; }));
}

TEST_F(DeviceTest, WhatIsLetGoLeavesTheCard) {
    // The functions are asked for at run time and need the device's OpenGL context to be current.
    auto isTexture = reinterpret_cast<uint8_t (*)(uint32_t)>(SDL_GL_GetProcAddress("glIsTexture"));
    auto isBuffer = reinterpret_cast<uint8_t (*)(uint32_t)>(SDL_GL_GetProcAddress("glIsBuffer"));
    auto count = [&] {
        int things = 0;
        // OpenGL answers 1 for a name that is in use, so adding up the answers counts the living
        // textures and buffers among the first names.
        for (uint32_t name = 1; name < 5000; ++name) things += isTexture(name) + isBuffer(name);
        return things;
    };
    // The first round only sets the mark, because things made once and kept may appear in it. The
    // last texture stays set in each round and so does not change the count, whereas a leak per
    // texture would add 100.
    for (int former = 0; int round : {0, 1, 2}) {
        for (int i = 0; i < 100; ++i) {
            device.SetTexture(0, MakeTexture(8, 8, std::vector<uint32_t>(64)).Get());
            DrawQuad({0, 0, 8, 8});
        }
        if (round) { EXPECT_EQ(count(), former); }
        former = count();
    }
}

}
