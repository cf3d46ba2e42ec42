#pragma once

#include "platform/device/IDirect3DTexture9.h"
#include "platform/device/Multisampling.h"

#include <SDL.h>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

namespace Kesk {

// Lives as long as the last object of the device.
class GlContext : public ReferenceCounted {
public:
    explicit GlContext(SDL_GLContext context) : context(context) {}

    // Binds to a place that draws never look at.
    void BindForChange(uint32_t texture) const {
        glActiveTexture(GL_TEXTURE31);
        glBindTexture(GL_TEXTURE_2D, texture);
    }

    // With a context that is gone its objects are gone too.
    template <class Delete> void DeleteObject(Delete remove, uint32_t object) const {
        if (object && SDL_GL_GetCurrentContext() == context) remove(1, &object);
    }

    // They lose their content with the device.
    std::vector<IDirect3DTexture9*> texturesInDefaultMemory;

    Multisampling multisampling; // of the back buffer

private:
    ~GlContext() override { SDL_GL_DeleteContext(context); }

    SDL_GLContext context;
};

}
