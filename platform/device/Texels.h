#pragma once

#include "platform/device/Direct3D9.h"

namespace Kesk {

// Bytes from one row to the next; DXT formats store four rows of texels in one.
int GetPitch(D3DFORMAT format, int width);

// 0 for what is no format of a texture.
int GetByteSize(D3DFORMAT format, int width, int height);

// From and to pixels of 0xAARRGGBB in rows without gaps. DXT is only read.
void ReadTexels(D3DFORMAT format, const void* texels, int pitch, int width, int height, uint32_t* pixels);
void WriteTexels(D3DFORMAT format, void* texels, int width, int height, const uint32_t* pixels);

}
