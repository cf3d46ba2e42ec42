#pragma once

#include "gui/core/Dialog.h"
#include "session/ChatLine.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The last hundred lines of a chat, broken at its width, with a scroll bar. It fills a window and is shown at once:
//     ChatTextList list{At(L"/ListboxArea")};
//     list.AddLine({Constants::NormalChat, name + L" : " + text});
class ChatTextList : public Dialog {
public:
    static constexpr size_t MostLines = 100;
    enum Side { LeftSide, RightSide };

    explicit ChatTextList(View area, Side scrollBarSide = RightSide);

    // A player who has scrolled up goes on seeing the same lines.
    void AddLine(const ChatLine& line);
    void Clear();

    // Without scroll bar and mouse, and all lines but the newest vanish one by one, as long as Update is called.
    void SetFadeMode(bool on);
    void Update(float seconds);

    // From the top down.
    std::vector<std::wstring> GetVisibleRows() const;

private:
    struct Line : ChatLine {
        uint32_t color = 0;
        std::vector<std::wstring> rows;
        float fadeDelay = 0; // below 0 it fades
    };

    void OnSized();
    void BreakIntoRows(Line& line) const;
    void Scroll(int toRow);
    void ShowRows();
    void OpenTalk(size_t visibleRow) const;
    int CountRows() const;

    std::deque<Line> lines;
    std::vector<View> rows;
    std::vector<const Line*> lineOfRow;
    View text = At(L"/Text"), scrollBar = At(L"/ScrollBar");
    int firstRow = 0, pageRows = 0;
    bool fading = false, scrolling = false;
};

}
