/*
 * Keeps textures on the graphics card as 32-bit pixels, whatever their Direct3D format, and
 * converts when they are locked or read. LockRect hands out a copy of a level in the texture's own
 * format, and UnlockRect uploads it. A level's texels are that copy, and filled says that the card
 * holds contents to read back when the copy is gone. Textures in system memory have no OpenGL
 * texture and live in their texels alone.
 */
#include "platform/device/IDirect3DTexture9.h"

#include "platform/device/GlContext.h"
#include "platform/device/Texels.h"

#include <algorithm>
#include <span>

namespace Kesk {

IDirect3DSurface9::IDirect3DSurface9(const com_ptr<GlContext>& context, int width, int height)
    : context(context), desc{D3DFMT_D24S8, D3DUSAGE_DEPTHSTENCIL, D3DPOOL_DEFAULT, width, height} {
    glGenRenderbuffers(1, &renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, renderbuffer);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
}

IDirect3DSurface9::~IDirect3DSurface9() { context->DeleteObject(glDeleteRenderbuffers, renderbuffer); }

IDirect3DTexture9::IDirect3DTexture9(const com_ptr<GlContext>& context, const D3DSURFACE_DESC& desc, int levelCount)
    : context(context), desc(desc), levels(levelCount) {
    if (desc.Pool == D3DPOOL_SYSTEMMEM) return;
    glGenTextures(1, &texture);
    context->BindForChange(texture);
    // OpenGL expects a chain down to 1 x 1 unless told otherwise, and a shorter one would count as
    // incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, levelCount - 1);
    for (int i = 0; i < levelCount; ++i) {
        D3DSURFACE_DESC level = GetLevelDesc(i);
        // Without a size the driver keeps our order of bytes, which is the screen's.
        glTexImage2D(
            GL_TEXTURE_2D, i, GL_RGBA, level.Width, level.Height, 0, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, nullptr);
    }
    // The list holds plain pointers without owning them, so the destructor has to take this one
    // out again.
    if (desc.Pool == D3DPOOL_DEFAULT) context->texturesInDefaultMemory.push_back(this);
}

IDirect3DTexture9::~IDirect3DTexture9() {
    std::erase(context->texturesInDefaultMemory, this);
    context->DeleteObject(glDeleteFramebuffers, framebuffer);
    context->DeleteObject(glDeleteTextures, texture);
}

D3DSURFACE_DESC IDirect3DTexture9::GetLevelDesc(int level) const {
    D3DSURFACE_DESC result = desc;
    // A texture of 256 x 64 has 2 x 1 at level 7: 64 >> 7 is 0 and is raised to 1.
    result.Width = std::max(1, desc.Width >> level);
    result.Height = std::max(1, desc.Height >> level);
    return result;
}

D3DLOCKED_RECT IDirect3DTexture9::LockRect(int index, uint32_t flags) {
    if (index < 0 || index >= GetLevelCount() || desc.Usage & D3DUSAGE_RENDERTARGET) return {};
    Level& level = levels[index];
    D3DSURFACE_DESC size = GetLevelDesc(index);
    // A copy that is still here is handed out again as it is. A new one starts with zeros and is
    // read back from the card if that has contents and the caller doesn't discard them.
    if (level.texels.empty()) {
        level.texels.resize(GetByteSize(desc.Format, size.Width, size.Height));
        if (level.filled && !(flags & D3DLOCK_DISCARD)) {
            std::vector<uint32_t> pixels(size_t(size.Width) * size.Height);
            context->BindForChange(texture);
            glGetTexImage(GL_TEXTURE_2D, index, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, pixels.data());
            WriteTexels(desc.Format, level.texels.data(), size.Width, size.Height, pixels.data());
        }
    }
    level.lockFlags = flags;
    return {GetPitch(desc.Format, size.Width), level.texels.data()};
}

void IDirect3DTexture9::UnlockRect(int index) {
    Level& level = levels[index];
    // Without an OpenGL texture the texels are the contents themselves, and a lock for reading has
    // changed nothing to upload.
    if (!texture || level.texels.empty() || level.lockFlags & D3DLOCK_READONLY) return;
    Upload(index);
    level.filled = true;
    // What is always rewritten as a whole needs no copy here, unless that happens often.
    if (level.lockFlags & D3DLOCK_DISCARD && !(desc.Usage & D3DUSAGE_DYNAMIC)) level = {.filled = true};
}

void IDirect3DTexture9::Upload(int index) {
    D3DSURFACE_DESC size = GetLevelDesc(index);
    const void* pixels = levels[index].texels.data();
    // Declared outside the condition because pixels may point into it until the upload is done.
    std::vector<uint32_t> converted;
    if (desc.Format != D3DFMT_A8R8G8B8) {
        converted.resize(size_t(size.Width) * size.Height);
        ReadTexels(desc.Format, pixels, GetPitch(desc.Format, size.Width), size.Width, size.Height, converted.data());
        pixels = converted.data();
    }
    context->BindForChange(texture);
    glTexSubImage2D(GL_TEXTURE_2D, index, 0, 0, size.Width, size.Height, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, pixels);
}

void IDirect3DTexture9::Empty() {
    for (int i = 0; i < GetLevelCount(); ++i) {
        D3DSURFACE_DESC size = GetLevelDesc(i);
        // The zeros must be uploaded before the level is reset, as Upload reads them from texels.
        // Afterwards filled is false, so the next lock starts with zeros without asking the card.
        levels[i].texels.assign(GetByteSize(desc.Format, size.Width, size.Height), std::byte());
        if (texture) Upload(i);
        levels[i] = {};
    }
}

void IDirect3DTexture9::GenerateMipSubLevels(int level) {
    if (!texture || level >= GetLevelCount() - 1) return;
    // glGenerateMipmap starts from the base level, so that is moved to the given level for the
    // moment. SetLOD also binds the texture that the next call works on.
    int former = SetLOD(level);
    glGenerateMipmap(GL_TEXTURE_2D);
    SetLOD(former);
    // Copies of the smaller levels are outdated now; dropping them while filled is set makes the
    // next LockRect read the new pixels.
    for (Level& smaller : std::span(levels).subspan(level + 1)) smaller = {.filled = true};
}

int IDirect3DTexture9::SetLOD(int level) {
    context->BindForChange(texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, std::clamp(level, 0, GetLevelCount() - 1));
    // Keeps the value as given, though OpenGL gets it clamped, and returns the former one so that
    // GenerateMipSubLevels can restore it.
    return std::exchange(lod, level);
}

std::vector<uint32_t> IDirect3DTexture9::ReadPixels() {
    std::vector<uint32_t> pixels(size_t(desc.Width) * desc.Height);
    if (texture) {
        // Must come before reading, so that the texture holds what was drawn with several samples.
        context->multisampling.Resolve(framebuffer);
        context->BindForChange(texture);
        glGetTexImage(GL_TEXTURE_2D, 0, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, pixels.data());
    } else if (!levels[0].texels.empty())
        ReadTexels(desc.Format, levels[0].texels.data(), GetPitch(desc.Format, desc.Width), desc.Width, desc.Height,
            pixels.data());
    return pixels;
}

}
