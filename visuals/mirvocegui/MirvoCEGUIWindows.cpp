// Making, finding and ending windows.
#include "base/Locator.h"
#include "base/Log.h"
#include "runtime/locale/Locale.h"
#include "visuals/mirvocegui/Label.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>
#include <CEGUI/DefaultRenderedStringParser.h>

namespace Kesk::Vorxen::MirvoCEGUI {

CEGUI::Window* LoadLayout(const std::wstring& file) {
    // Called for each property before it is set, so the window gets the translated text at once.
    auto translate = [](CEGUI::Window*, CEGUI::String& name, CEGUI::String& value, void*) {
        if (name == "Text" || name == "TooltipText")
            value = ToCegui(Locale::LocaleInstance().Translate(CEGUIStringToWide(value)));
        // False would make the library skip the property.
        return true;
    };
    try {
        return CEGUI::WindowManager::getSingleton().loadLayoutFromFile(ToCegui(file), "", translate);
    } catch (const std::exception&) {
        Log(Level::Data, L"Not Load %s", Locator(file).GetFilenameNoExtension());
        return nullptr;
    }
}

CEGUI::Window& GetWindowGroup(const std::wstring& name) {
    CEGUI::Window& root = MirvoCEGUIInstance().GetRoot();
    // A group is made when it is first asked for; later calls find the same window.
    if (CEGUI::Window* group = GetChildWindow(root, name)) return *group;
    CEGUI::Window* group = root.createChild("DefaultWindow", ToCegui(name));
    // A group covers the whole root, and would otherwise keep clicks from what lies behind it.
    group->setMousePassThroughEnabled(true);
    return *group;
}

CEGUI::Window* CreateWindowFromLookNFeel(const std::wstring& look) {
    try {
        return CEGUI::WindowManager::getSingleton().createWindow(ToCegui(look));
    } catch (const std::exception&) {
        Log(Level::Data, L"no look %s", look);
        return nullptr;
    }
}

// Muting holds for one window only, so the children, which are destroyed along with it, are muted
// one by one.
static void Mute(CEGUI::Window& window) {
    window.setMutedState(true);
    for (size_t i = 0; i < window.getChildCount(); ++i) Mute(*window.getChildAtIdx(i));
}

void DestroyWindow(CEGUI::Window* window) {
    auto& windows = CEGUI::WindowManager::getSingleton();
    // Null or a window that was destroyed before is ignored; isAlive only looks the pointer up and
    // doesn't read through it.
    if (!window || !windows.isAlive(window)) return;
    // The window manager's own event still comes, so WidgetSystem drops its pointers all the same.
    Mute(*window);
    windows.destroyWindow(window);
}

CEGUI::Window* GetChildWindow(CEGUI::Window& window, const std::wstring& path) {
    CEGUI::Window* found = &window;
    for (const std::wstring& name : StringUtil::Split(path, L'/')) {
        if (name.empty()) continue;
        CEGUI::String child = ToCegui(name);
        // Asked first because getChild throws when the name is missing. L"/Frame//Text" looks for
        // Frame, then Text in it; an empty path gives the window itself.
        if (!found->isChild(child)) return nullptr;
        found = found->getChild(child);
    }
    return found;
}

void BringToFront(CEGUI::Window& window) {
    const CEGUI::Window* parent = window.getParent();
    for (size_t i = 0; parent && i < parent->getChildCount(); ++i) {
        const CEGUI::Window* sibling = parent->getChildAtIdx(i);
        // The library only reorders siblings with the same always-on-top state. The index is read
        // anew after each move, so the window climbs until none of them is higher.
        if (sibling->isAlwaysOnTop() == window.isAlwaysOnTop() && sibling->getZIndex() > window.getZIndex())
            window.moveInFront(sibling);
    }
}

void SendToBack(CEGUI::Window& window) {
    const CEGUI::Window* parent = window.getParent();
    for (size_t i = 0; parent && i < parent->getChildCount(); ++i) {
        const CEGUI::Window* sibling = parent->getChildAtIdx(i);
        if (sibling->isAlwaysOnTop() == window.isAlwaysOnTop() && sibling->getZIndex() < window.getZIndex())
            window.moveBehind(sibling);
    }
}

float GetTextHeight(const CEGUI::Window& window) {
    // This parser knows no markup, as the windows don't either. The null font leaves the window's
    // own in use.
    CEGUI::RenderedString whole =
        CEGUI::DefaultRenderedStringParser().parse(TrimLines(window.getText()), nullptr, nullptr);
    // Keeps a reference to the whole string, which must outlive it.
    CEGUI::RenderedStringWordWrapper<CEGUI::LeftAlignedRenderedString> text(whole);
    text.format(&window, window.getPixelSize());
    return text.getVerticalExtent(&window);
}

}
