#pragma once

#include "graphics/ITexture.h"

#include <string>

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::MirvoCEGUI {

// A picture that the program draws itself and that a window shows like any other: a movie, a character, a map.
// It is drawn once a frame while that window is visible.
class VirtualTexture {
public:
    VirtualTexture(const std::wstring& name, Math::Vector2 size);
    virtual ~VirtualTexture();
    VirtualTexture(const VirtualTexture&) = delete;

    // A name that no other texture has.
    static std::wstring MakeName(const std::wstring& base);

    const std::wstring& GetName() const { return name; }
    Math::Vector2 GetSize() const { return size; }
    void SetSize(Math::Vector2 wanted);

    // Makes a window of the look "VirtualTexture/Template" or "Image/Picture" show it, and no other one.
    void ShowIn(CEGUI::Window& window);

    // Once a frame, visible or not.
    virtual void Update(float) {}

    // Draws into the texture, in its pixels.
    virtual void DrawContent() = 0;

private:
    friend class WidgetSystem;

    std::wstring name;
    Math::Vector2 size;
    com_ptr<Graphics::ITexture> texture;
    CEGUI::Window* window = nullptr;
};

}
