#pragma once

#include "gui/chat/ChatTextList.h"
#include "gui/chat/WindowResizer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Lines, input and size grip at the foot of a party room or a one-to-one chat.
class CommunityChat {
public:
    // The parts lie in the body, which may be the window itself.
    CommunityChat(View window, View body, Math::Vector2 least, Math::Vector2 most,
        std::function<void(const std::wstring& typed)> entered);

    View input;
    ChatTextList lines;

private:
    WindowResizer resizer;
};

}
