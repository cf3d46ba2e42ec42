#pragma once

#include "bench/BareWindow.h"
#include "visuals/display/IStage.h"

namespace Kesk::Bench {

// The quads of a scene's frame, with its pictures, trilinear.
class BareScene {
public:
    BareScene();

    void Copy(Vorxen::Display::IStage& scene); // its last frame
    void Draw();

private:
    void Copy(IDirect3DTexture9& sheet);

    BareWindow window;
    Vorxen::Display::Quads quads;
    std::map<IDirect3DTexture9*, uint32_t> textures;
};

}
