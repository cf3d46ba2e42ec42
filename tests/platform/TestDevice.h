/*
 * Gives the Direct3D tests one small device and the means to draw on it and read the result back.
 * The window and the device are made once and kept, and the fixture's constructor resets the
 * device before each test, then sets the vertex format and a projection in pixels. Tests draw
 * colored quads through it, read single pixels from the target or a texture, and compare them
 * exactly or with a tolerance.
 */
#pragma once

#include "platform/device/D3DX.h"
#include "platform/device/IDirect3D9.h"
#include "platform/window/Window.h"
#include "tests/support/Screen.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Kesk::Tests {

// The order of the fields is that of the vertex format set in the constructor: position, color,
// one pair of texture coordinates, 24 bytes in all.
struct Vertex {
    float x, y, z;
    uint32_t color;
    float u, v;
};

// A device of 64 x 48 pixels, one for all tests, with states as after a reset.
class DeviceTest : public testing::Test {
protected:
    DeviceTest() {
        device.SetRenderTarget(backBuffer);
        D3DPRESENT_PARAMETERS parameters;
        device.Reset(parameters);
        // Fetched again, so that the member names the target in use after the reset.
        backBuffer = device.GetRenderTarget();
        // Comes after Reset, which puts the states back to their defaults.
        device.SetFVF(D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_TEX1);
        device.SetTransform(D3DTS_PROJECTION, pixels);
    }

    // The statics are made at the first call and destroyed in reverse order, so the device goes
    // before the window it draws to.
    static IDirect3DDevice9& GetDevice() {
        static Platform::Window window(L"test", 64, 48);
        static com_ptr<IDirect3D9> direct3D = Direct3DCreate9();
        static D3DPRESENT_PARAMETERS parameters;
        static com_ptr<IDirect3DDevice9> device = direct3D->CreateDevice(window, parameters);
        return *device;
    }

    // Clockwise on the screen, as seen from the front.
    void DrawQuad(Math::Rect box, uint32_t color = 0xFFFFFFFF, float z = 0) {
        // As a fan, the corners make the triangles 0-1-2 and 0-2-3, with the texture spread once
        // over the box.
        Vertex corners[] = {{box.left, box.top, z, color, 0, 0}, {box.right, box.top, z, color, 1, 0},
            {box.right, box.bottom, z, color, 1, 1}, {box.left, box.bottom, z, color, 0, 1}};
        com_ptr<IDirect3DBuffer9> buffer = device.CreateBuffer(sizeof corners);
        std::ranges::copy(corners, static_cast<Vertex*>(buffer->Lock(0, sizeof corners)));
        buffer->Unlock();
        device.SetStreamSource(buffer, 0, sizeof(Vertex));
        EXPECT_EQ(D3D_OK, device.DrawPrimitive(D3DPT_TRIANGLEFAN, 0, 2));
    }

    void Clear(uint32_t color) { device.Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, color, 1, 0); }

    uint32_t GetPixel(int x, int y) { return GetPixel(*device.GetRenderTarget(), x, y); }
    static uint32_t GetPixel(IDirect3DTexture9& texture, int x, int y) {
        // Rows follow each other without gaps: in a texture 64 wide, (10, 2) is element 138.
        return texture.ReadPixels()[y * texture.GetLevelDesc(0).Width + x];
    }

    com_ptr<IDirect3DTexture9> MakeTexture(int width, int height, const std::vector<uint32_t>& texels) {
        com_ptr<IDirect3DTexture9> texture =
            device.CreateTexture(width, height, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED);
        // Copied in one run, so there must be no more texels than width * height.
        std::ranges::copy(texels, static_cast<uint32_t*>(texture->LockRect(0).pBits));
        texture->UnlockRect(0);
        return texture;
    }

    // Declared before backBuffer, whose initial value is asked from it.
    IDirect3DDevice9& device = GetDevice();
    com_ptr<IDirect3DTexture9> backBuffer = device.GetRenderTarget();

    // Pixel places as Direct3D's callers give them: its pixels lie around whole numbers.
    const Math::Matrix4 pixels = Math::OrthoOffCenterLH(0.5f, 64.5f, 0.5f, 48.5f, 0, 1);
};

// Equal in every channel but for rounding.
inline bool IsNear(uint32_t a, uint32_t b, int tolerance = 2) {
    // Compares byte by byte, alpha included: 0x80 against 0x7E passes, against 0x7D it doesn't.
    // The casts to int keep a negative difference from wrapping.
    for (int shift = 0; shift < 32; shift += 8)
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > tolerance) return false;
    return true;
}

}
