/*
 * Runs the line in which the player types: it handles Enter, Backspace and the arrow keys, keeps
 * the last five lines, and looks after links to items inside the text. Links are held as positions
 * in the text, so whatever moves or replaces the text must shift or drop them too. Enter collects
 * text and links first, then clears the box, and only then calls the listener, which may therefore
 * fill the box again.
 */
#include "gui/chat/ChatInput.h"

#include "base/StringUtil.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

ChatInput::ChatInput(View editBox, std::function<void(const std::wstring&)> entered) : box(editBox) {
    box.Bind(On::Change, [this] { ExpandReply(); });
    box.Bind(On::KeyDown, [this, entered](const Event& event) {
        switch (event.key) {
        case Event::Up: Recall(-1); break;
        case Event::Down: Recall(1); break;
        case Event::Backspace:
            // Without a link at the end the event isn't taken, and the box erases one character as
            // usual.
            if (!EraseLink()) return;
            break;
        case Event::Enter: {
            std::wstring line = GetTextWithLinks();
            // Must follow GetTextWithLinks, because it clears both the box and the links.
            MemorizeLastText();
            event.Take();
            return entered(line);
        }
        default: return;
        }
        event.Take();
    });
}

void ChatInput::Activate() const {
    box.Focus();
    box.MoveCaretToEnd();
}

void ChatInput::SetText(const std::wstring& text) {
    box.SetText(text);
    box.MoveCaretToEnd();
}

void ChatInput::Address(const std::wstring& address) {
    // Two commands can't stand in one line, so an old one goes to the history and the address is
    // put before an empty text.
    if (const std::wstring text = GetText();
        !text.empty() && std::wstring_view(L"/!@").find(text.front()) != std::wstring_view::npos)
        MemorizeLastText();
    // The text moves right by the length of the address: behind "/w Bob ", which has 7 characters,
    // a link that began at 3 begins at 10.
    for (DataLink& link : links) link.start += uint16_t(address.size()), link.end += uint16_t(address.size());
    SetText(address + GetText());
}

void ChatInput::Forget() {
    MemorizeLastText();
    history.clear();
}

void ChatInput::MemorizeLastText() {
    if (!GetText().empty()) history.push_back(GetText());
    // The newest line is at the back, so the sixth one pushes out the oldest.
    if (history.size() > 5) history.pop_front();
    recalled = -1;
    links.clear();
    box.SetText({});
}

std::wstring ChatInput::GetTextWithLinks() {
    std::wstring text = GetText();
    // The count has to be written before the loop, which empties the links as it starts.
    if (!links.empty()) text += Format(L"\b%d", links.size());
    for (const DataLink& link : std::exchange(links, {}))
        text += Format(L" %d %d %d %d %d", link.kind, link.start, link.end, link.value, link.instance);
    return text;
}

// Going up past the first line comes to "none" (-1), which leaves the text as it is.
void ChatInput::Recall(int step) {
    int count = int(history.size());
    recalled += step;
    // With three lines kept, going up runs -1, 2, 1, 0, -1, and going down runs -1, 0, 1, 2, 0.
    // With none kept it stays at -1.
    if (recalled < -1) recalled = count - 1;
    if (recalled >= count) recalled = count ? 0 : -1;
    if (recalled >= 0) SetText(history[recalled]);
    links.clear();
}

// A link goes as a whole when the text ends within it: with a link from 3 to 8 and 8 characters of
// text, the first 3 remain.
bool ChatInput::EraseLink() {
    std::wstring text = GetText();
    auto link =
        std::ranges::find_if(links, [&](auto& link) { return link.start <= text.size() && text.size() <= link.end; });
    if (link == links.end()) return false;
    box.SetText(text.erase(link->start));
    links.erase(link);
    return true;
}

void ChatInput::ExpandReply() {
    std::wstring text = GetText();
    if (!replyTarget || replyTarget->empty() || !text.ends_with(L' ')) return;
    // The whole text must be the command and one blank, so the same word later in a sentence is
    // left alone.
    for (int i = 1; i <= 4; ++i)
        if (StringUtil::EqualNoCase(
                text, L'/' + Locale::GetLocaleString(Format(L"$UI.Stage.ChattingCommand.reply%d$", i)) + L' '))
            return SetText(Format(L"/w %s ", *replyTarget));
}

}
