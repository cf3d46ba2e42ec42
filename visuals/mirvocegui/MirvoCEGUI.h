#pragma once

#include "base/com_ptr.h"
#include "runtime/System.h"
#include "visuals/mirvocegui/Event.h"

#include <functional>
#include <string>

namespace CEGUI {
class Window;
}
namespace Kesk::Platform {
struct Message;
}

// The widgets: CEGUI on our device, with our look, fonts, layouts and texts. Widgets live in a space that is
// scaled to the picture and has its shape: 1024 x 768, or wider, or higher.
namespace Kesk::Vorxen::MirvoCEGUI {

class MessageBoxManager;

class IMirvoCEGUI : public virtual IReferenceCounted {
public:
    // Time passes for widgets, fades, boxes and virtual textures.
    virtual void Update(float seconds) = 0;

    // True when a widget took the message.
    virtual bool OnMessage(const Platform::Message& message) = 0;

    virtual Framework::System& GetSystem() = 0;
    virtual MessageBoxManager& GetMessageBoxManager() = 0;

    // The window below which all others hang.
    virtual CEGUI::Window& GetRoot() = 0;

    // How many pixels of the picture a unit of the widgets' space takes, and how large that space is.
    virtual float GetScale() const = 0;
    virtual Math::Vector2 GetSize() const = 0;

    // For what is drawn beside the widgets in their units: the same, but 1 within a virtual texture.
    virtual float GetDrawingScale() const = 0;

    // The last thing that the player did.
    virtual const Event& GetEvent() const = 0;
    virtual ScreenEvents& GetScreenEvents() = 0;
};

// Starts the widgets with the root window "MainRoot". There is one at a time.
com_ptr<IMirvoCEGUI> CreateMirvoCEGUI(Framework::System& system);
IMirvoCEGUI& MirvoCEGUIInstance();

// The root window of a layout file, without parent, its texts translated. The caller destroys it with DestroyWindow.
// Null, with a log line, when it can't be loaded.
CEGUI::Window* LoadLayout(const std::wstring& file);

// Pictures that only some screens need: "ui2/<name>.scheme" with its imagesets. Windows that show them go first.
void LoadScheme(const std::wstring& name);
void UnloadScheme(const std::wstring& name);

// Windows below a group, such as L"Stage", are shown and hidden with it, and go with it.
CEGUI::Window& GetWindowGroup(const std::wstring& name);

// A new window of a look, without parent; null when there is no such look.
CEGUI::Window* CreateWindowFromLookNFeel(const std::wstring& look);

// Its listeners aren't told that it loses mouse and keyboard: they may be gone.
void DestroyWindow(CEGUI::Window* window);

// The descendant at a path as the windows' tables write it: a leading or doubled slash means nothing. Null when
// missing.
CEGUI::Window* GetChildWindow(CEGUI::Window& window, const std::wstring& path);

// Before or behind its siblings. The keyboard stays where it is, unlike with the library's ways.
void BringToFront(CEGUI::Window& window);
void SendToBack(CEGUI::Window& window);

void SetTurn(CEGUI::Window& window, Turn turn);

// The field in which the player types, or null.
CEGUI::Window* GetTypingField();
void ReleaseKeyboard();

// How high a window's text is when it is broken at the window's width.
float GetTextHeight(const CEGUI::Window& window);

// The window appears or vanishes in this time; the function hears whether that was cut short, by a new fade of the same
// window or by its end. The game itself fades no windows.
void StartFadeIn(CEGUI::Window& window, float seconds, std::function<void(bool interrupted)> finished = {});
void StartFadeOut(CEGUI::Window& window, float seconds, std::function<void(bool interrupted)> finished = {});

// Without calling the functions.
void RemoveFade(CEGUI::Window& window);
void RemoveAllFadeElements();

}
