#pragma once

#include "base/Timer.h"
#include "graphics/IGraphics.h"
#include "graphics/IMaterial.h"
#include "graphics/IRasterizer.h"

namespace Kesk::Graphics {

class Rasterizer : public IRasterizer, IGraphics::IDeviceListener {
public:
    explicit Rasterizer(IGraphics& graphics);
    ~Rasterizer() override { graphics.RemoveDeviceListener(this); }

    void SetFrameListener(IFrameListener* listener) override;
    void RemoveFrameListener(IFrameListener* listener) override;
    void AddQueueListener(IQueueListener* listener) override;
    void RemoveQueueListener(IQueueListener* listener) override { std::erase(queueListeners, listener); }
    com_ptr<ITexture> GetLightTarget() const override { return lightTarget; }
    com_ptr<ITexture> GetAuxiliaryTarget() const override { return {}; }

    void RunQueueListeners() override;
    void ApplyGlow() override;
    bool RenderFrame(bool tryRestore) override;

private:
    void OnDeviceReset(bool sizeChanged) override {
        if (sizeChanged) InitializeRenderTargets();
    }

    void InitializeGlow();
    bool TestGlowSupport();
    void InitializeRenderTargets();
    void DrawBlack();
    void DrawStatistics();

    IGraphics& graphics;
    IFrameListener* frameListener = nullptr;
    std::vector<IQueueListener*> queueListeners;

    com_ptr<ITexture> lightTarget;
    com_ptr<ITexture> glowTarget, sceneCopy; // none without glow
    com_ptr<IMaterial> extractBrightAreas, blur, blendGlow;
    MaterialParameters blurStep;
    int blurPasses = 0;

    bool hidesGuiOnF11, showsGraph, showsFps;
    Timer<float> timer{0.001f, 0.2f};
    double frameTime = 0.2; // smoothed
};

}
