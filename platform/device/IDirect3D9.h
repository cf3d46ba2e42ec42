#pragma once

#include "base/com_ptr.h"
#include "platform/device/D3DCAPS9.h"
#include "platform/device/Direct3D9.h"

#include <string>
#include <vector>

namespace Kesk::Platform {
class Window;
}

namespace Kesk {

class IDirect3DDevice9;

// Vendor and version are read from what OpenGL calls its driver; the other numbers stay 0.
struct D3DADAPTER_IDENTIFIER9 {
    std::wstring Driver, Description, DeviceName;
    uint64_t DriverVersion = 0; // four numbers of 16 bits, the first one highest
    uint32_t VendorId = 0, DeviceId = 0, SubSysId = 0, Revision = 0;
};

// What the graphics card can do. Tests derive cards of their own from it.
class IDirect3D9 : public ReferenceCounted {
public:
    virtual D3DADAPTER_IDENTIFIER9 GetAdapterIdentifier() = 0;
    virtual D3DDISPLAYMODE GetAdapterDisplayMode() = 0;

    // The modes with this format for full-screen use.
    virtual std::vector<D3DDISPLAYMODE> GetAdapterModes(D3DFORMAT format) = 0;

    virtual bool CheckDeviceType(D3DFORMAT display, D3DFORMAT backBuffer, bool windowed) = 0;
    virtual bool CheckDeviceFormat(D3DFORMAT display, D3DFORMAT depthStencil) = 0;
    virtual bool CheckDeviceMultiSampleType(D3DFORMAT backBuffer, bool windowed, int type) = 0;
    virtual D3DCAPS9 GetDeviceCaps() = 0;

    // Null when it fails; the parameters then hold the number of back buffers that is possible.
    virtual com_ptr<IDirect3DDevice9> CreateDevice(Platform::Window& window, D3DPRESENT_PARAMETERS& parameters) = 0;
};

// Null when the machine has no OpenGL 3.3.
com_ptr<IDirect3D9> Direct3DCreate9();

}
