/*
 * Draws meant for one framebuffer go to a second one with multisampled colour and depth
 * renderbuffers, and a blit later averages the samples back into the first. StandInFor builds the
 * second one, BindForDrawing redirects a draw to it, and Resolve must run before the first one is
 * read. The latter two compare the given name with the original's and leave other framebuffers
 * alone.
 */
#include "platform/device/Multisampling.h"

#include "platform/device/GlContext.h"

namespace Kesk {

void Multisampling::StandInFor(uint32_t framebuffer, int newWidth, int newHeight, int samples) {
    // OpenGL ignores the name 0, so this also works when nothing was built before.
    glDeleteFramebuffers(1, &standIn);
    glDeleteRenderbuffers(2, buffers);
    *this = {};
    if (!samples) return;
    original = framebuffer, width = newWidth, height = newHeight;
    glGenRenderbuffers(2, buffers);
    for (int buffer : {Color, Depth}) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffers[buffer]);
        glRenderbufferStorageMultisample(
            GL_RENDERBUFFER, std::max(samples, 2), buffer == Color ? GL_RGBA : GL_DEPTH24_STENCIL8, width, height);
    }
    glGenFramebuffers(1, &standIn);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, standIn);
    glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffers[Color]);
}

bool Multisampling::BindForDrawing(uint32_t framebuffer, bool withDepth) {
    if (!standIn || framebuffer != original) return false;
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, standIn);
    glFramebufferRenderbuffer(
        GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, withDepth ? buffers[Depth] : 0);
    return true;
}

void Multisampling::Resolve(uint32_t framebuffer) const {
    if (!standIn || framebuffer != original) return;
    int read, drawn;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &read);
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &drawn);
    bool clips = glIsEnabled(GL_SCISSOR_TEST);
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, standIn);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, original);
    // Only colour comes back. The scissor test is off because it would clip this blit, too, and
    // leave old pixels outside.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, read);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, drawn);
    if (clips) glEnable(GL_SCISSOR_TEST);
}

}
