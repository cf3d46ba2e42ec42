#pragma once

#include "net/protocol/Constants.h"

#include <string>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What a chat shows. The text is final: nobody translates it any more.
struct ChatLine {
    int type = Constants::SystemInfoChat;
    std::wstring text;
    std::wstring font;      // a name in ChattingFont.xml; empty for that of the type
    std::wstring whisperer; // a click on the line opens a chat with this player
};

}
