#pragma once

#include "graphics/ITexture.h"

namespace Kesk::Graphics {

// Runs the frames: whoever listens decides what is drawn.
class IRasterizer {
public:
    // Draws a whole frame, but for presenting it. See FrameDriver.
    class IFrameListener {
    public:
        virtual ~IFrameListener() = default;
        virtual void OnRenderFrame() = 0;
    };

    // Queues its drawing for this frame.
    class IQueueListener {
    public:
        virtual ~IQueueListener() = default;
        virtual void OnRenderQueue() = 0;
    };

    virtual ~IRasterizer() = default;

    virtual void SetFrameListener(IFrameListener* listener) = 0;
    virtual void RemoveFrameListener(IFrameListener* listener) = 0;
    virtual void AddQueueListener(IQueueListener* listener) = 0;
    virtual void RemoveQueueListener(IQueueListener* listener) = 0;
    virtual com_ptr<ITexture> GetLightTarget() const = 0;     // unused by the game
    virtual com_ptr<ITexture> GetAuxiliaryTarget() const = 0; // always null

    // The two steps of a frame that a frame listener calls.
    virtual void RunQueueListeners() = 0;
    virtual void ApplyGlow() = 0;

    // False when the device can't draw now; tryRestore brings a lost one back when it can be.
    virtual bool RenderFrame(bool tryRestore) = 0;
};

}
