#pragma once

#include "platform/device/ID3DXEffect.h"

namespace Kesk {

using D3DXMACRO = std::pair<std::string, std::string>;

com_ptr<ID3DXEffectPool> D3DXCreateEffectPool();

// Null with the errors, each with its file and line.
com_ptr<ID3DXEffect> D3DXCreateEffect(IDirect3DDevice9& device, std::string_view text,
    std::span<const D3DXMACRO> macros, ID3DXInclude* include, const com_ptr<ID3DXEffectPool>& pool,
    std::string& errors);

struct D3DXTextureInfo {
    int width = 0, height = 0; // 0 takes the file's size
    int levels = 0;            // 0 makes the whole chain
    uint32_t usage = 0;
    D3DFORMAT format = D3DFMT_UNKNOWN; // unknown takes the file's format
    D3DPOOL pool = D3DPOOL_MANAGED;
    bool scale = true; // else a file of another size is cut or leaves the rest empty
};

// Reads DDS, PNG, JPEG, TGA and BMP files. Null when the data is none of them or damaged.
com_ptr<IDirect3DTexture9> D3DXCreateTextureFromFileInMemory(
    IDirect3DDevice9& device, std::span<const std::byte> file, const D3DXTextureInfo& info = {});

// Converts and scales pixels into the texture's top level.
HRESULT D3DXLoadSurfaceFromMemory(
    IDirect3DTexture9& texture, const void* pixels, D3DFORMAT format, int pitch, int width, int height);

// Writes TGA, PNG or BMP, by the path's ending; also what was drawn to a target.
HRESULT D3DXSaveSurfaceToFile(const std::wstring& path, IDirect3DSurface9& surface);

}
