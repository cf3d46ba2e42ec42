#pragma once

#include "graphics/ITexture.h"
#include "platform/device/IDirect3DTexture9.h"

#include <span>

namespace Kesk::Graphics {

class Device;

class Texture : public ITexture {
public:
    Texture(com_ptr<Device> device, const Info& info);
    ~Texture() override;

    LockInfo Lock(int level, bool discard) override;
    void Unlock(int level) override { GetD3DTexture().UnlockRect(level); }
    const Info& GetInfo() const override { return info; }
    int GetLevelCount() const override { return GetD3DTexture().GetLevelCount(); }
    void GenerateMipSubLevels() override { GetD3DTexture().GenerateMipSubLevels(); }
    void Recreate(const Info& info) override;
    void Recreate() override { Recreate(Info(info)); }
    IDirect3DTexture9& GetD3DTexture() const override;
    bool Save(const std::wstring& file) override;

    uint32_t GetSize() const override { return memorySize; }
    std::wstring GetDescription() const override;

    // Frees what can't stay while the device is away, and makes it again.
    void OnDeviceLost();
    void Acquire();

    // Null when the texture has none of its own.
    const com_ptr<IDirect3DSurface9>& GetDepthStencil() const { return depthStencil; }

private:
    void Create();
    com_ptr<IDirect3DTexture9> CreateFromFile() const;
    com_ptr<IDirect3DTexture9> CreateEmpty() const;
    void CheckSize() const;

    com_ptr<Device> device;
    Info info;
    com_ptr<IDirect3DTexture9> texture;
    com_ptr<IDirect3DSurface9> depthStencil;
    uint32_t memorySize = 0;
};

// Drops as many of the largest levels of a DDS file, in place, and gives what is left.
std::span<std::byte> SkipMipLevels(std::span<std::byte> file, int skip);

// The bytes of a texture with its levels; 0 stands for all of them.
uint32_t EstimateMemory(ITexture::Format format, int width, int height, int levels);

}
