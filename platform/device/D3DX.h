#pragma once

#include "platform/device/ID3DXEffect.h"

namespace Kesk {

using D3DXMACRO = std::pair<std::string, std::string>;

com_ptr<ID3DXEffectPool> D3DXCreateEffectPool();

// Null with the errors, each with its line.
com_ptr<ID3DXEffect> D3DXCreateEffect(IDirect3DDevice9& device, std::string_view text,
    std::span<const D3DXMACRO> macros, ID3DXInclude* include, const com_ptr<ID3DXEffectPool>& pool,
    std::string& errors);

struct D3DXTextureInfo {
    int width = 0, height = 0; // 0 takes the file's size; the picture is scaled to another one
    int levels = 0;            // 0 makes the whole chain
    uint32_t usage = 0;
    D3DFORMAT format = D3DFMT_UNKNOWN; // unknown takes the file's; a DXT format stays only what it is in the file
    D3DPOOL pool = D3DPOOL_MANAGED;
};

// Reads DDS, PNG, JPEG, TGA and BMP files. Null when the data is none of them or damaged.
com_ptr<IDirect3DTexture9> D3DXCreateTextureFromFileInMemory(
    IDirect3DDevice9& device, std::span<const std::byte> file, const D3DXTextureInfo& info = {});

// Converts pixels into the texture's top level and scales them to its size.
HRESULT D3DXLoadSurfaceFromMemory(
    IDirect3DTexture9& texture, const void* pixels, D3DFORMAT format, int pitch, int width, int height);

// Writes the top level, also of a render target, as TGA, PNG or BMP by the path's ending.
HRESULT D3DXSaveTextureToFile(const std::wstring& path, IDirect3DTexture9& texture);

}
