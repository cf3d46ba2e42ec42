#include "gui/partyguimodule/CommunityChat.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CommunityChat::CommunityChat(
    View window, View body, Math::Vector2 least, Math::Vector2 most, std::function<void(const std::wstring&)> entered)
    : input(body.At(L"/InputChat.EditBox")), lines(body.At(L"/Chat/Area")),
      resizer(body.At(L"/Resize.Button"), window, least, most) {
    input.SetMaxLength(49);
    input.Bind(On::KeyDown, [this, entered](const Event& event) {
        if (event.key != Event::Enter) return; // F1 and F2 are for other windows
        event.Take();
        std::wstring typed = input.GetText();
        input.SetText(L"");
        entered(typed);
    });
    input.Bind(On::Escape, [this] { input.SetText(L""); }); // the window gives the keyboard back
}

}
