#pragma once

#include "gui/core/View.h"

#include <deque>
#include <vector>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Something that a part of a typed line stands for, as an item.
struct DataLink {
    uint8_t kind = 0;
    uint16_t start = 0, end = 0; // in the text
    uint32_t value = 0;
    int64_t instance = 0;
};

// Makes an edit box a chat's line: the arrow keys bring back what was typed, and the reply command becomes a whisper.
//     ChatInput input{At(L"/ChattingEdit"), [this](const std::wstring& line) { Send(line); }};
class ChatInput {
public:
    // Hears Enter, also on an empty line. The box is empty by then.
    ChatInput(View editBox, std::function<void(const std::wstring& line)> entered);
    ChatInput(const ChatInput&) = delete;

    // Takes the keyboard, with the caret at the end.
    void Activate() const;
    void SetText(const std::wstring& text);
    std::wstring GetText() const { return box.GetText(); }

    // Puts it before what is being written. A command makes room, and can be brought back.
    void Address(const std::wstring& address);

    // Empties the box, and remembers what stood there.
    void MemorizeLastText();

    // For another hero: drops the typed text and the earlier lines.
    void Forget();

    // The text as it travels, with the links behind it, which it takes.
    std::wstring GetTextWithLinks();

    const std::wstring* replyTarget = nullptr; // who whispered last, in a chat that has whispers
    std::vector<DataLink> links;

private:
    void Recall(int step);
    bool EraseLink();
    void ExpandReply();

    View box;
    std::deque<std::wstring> history;
    int recalled = -1;
};

}
