/*
 * Shows chat lines in a fixed set of row views. Each line is broken into rows once for the present
 * width, and scrolling only decides which of these rows are put into the views. Changes to the
 * lines end in Scroll, which limits the position, sets the scroll bar and calls ShowRows. ShowRows
 * also notes which line each view shows, as pointers into the line queue, so it must run after
 * lines are removed. In fade mode, Update lowers a delay for each line, from which ShowRows gets
 * the transparency.
 */
#include "gui/chat/ChatTextList.h"

#include "base/Trim.h"
#include "displaydata/DisplayDatabase.h"
#include "graphics/IBuffer.h"
#include "graphics/IGraphics.h"
#include "gui/core/Community.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// One row adds 0.3 * 17 = 5.1 seconds to the time before a line fades.
constexpr float RowHeight = 17, ScrollBarRoom = 18, SecondsPerRow = 0.3f * RowHeight;

static uint32_t GetColor(const ChatLine& line) {
    static std::map<std::wstring, uint32_t> colors;
    std::wstring font = line.font;
    if (font.empty())
        font = FindOrEmpty(MirvoBase::DisplayDatabase::Instance().ChattingTypes, line.type).DefaultFont.GetInnerPath();
    auto [color, isNew] = colors.try_emplace(font, 0xFFFFFFFF);
    // Each font is asked for once. If it has no text writer, the starting colour stays in the
    // cache.
    if (isNew) {
        auto& graphics = *MirvoCEGUI::MirvoCEGUIInstance().GetSystem().graphics;
        if (auto writer = graphics.GetTextWriter2(L"UI2/KeskFont/New/ChattingFont.xml|" + font))
            color->second = Graphics::PackColor(writer->GetFontInfo().Color);
    }
    return color->second;
}

ChatTextList::ChatTextList(View area, Side scrollBarSide)
    : Dialog(L"ChatTextList",
          {
              {L"", On::Sized, [this] { OnSized(); }},
              {L"", On::Wheel, [this](const Event& event) { Scroll(firstRow - int(event.wheel) * 2), event.Take(); }},
              {L"", On::Click,
                  [this](
                      const Event& event) { OpenTalk(size_t((event.position.y - text.GetArea().top) / RowHeight)); }},
              {L"/ScrollBar", On::Change,
                  [this] {
                      // Scroll itself sets the bar's value; the flag keeps the Change event that
                      // this causes from calling Scroll again.
                      if (!scrolling) Scroll(int(std::lround(scrollBar.GetValue())));
                  }},
          },
          area) {
    scrollBar.SetProperty(L"HorizontalAlignment", scrollBarSide == LeftSide ? L"Left" : L"Right");
    text.SetProperty(L"HorizontalAlignment", scrollBarSide == LeftSide ? L"Right" : L"Left");
    OnSized();
    Show();
}

void ChatTextList::OnSized() {
    Math::Vector2 size = GetRoot().GetSize();
    text.SetSize(size.x - ScrollBarRoom, size.y);
    // At least one row, even in a window without height. Views are added when it grows and kept
    // when it shrinks; ShowRows empties the spare ones.
    pageRows = std::max(int(size.y / RowHeight), 1);
    while (rows.size() < size_t(pageRows)) rows.push_back(text.Add(L"Template/OutlinedText"));
    for (size_t i = 0; i < rows.size(); ++i) {
        rows[i].SetPosition(0, float(i) * RowHeight);
        rows[i].SetSize(size.x - ScrollBarRoom, RowHeight);
    }
    // The width may differ, so old breaks no longer hold. The row numbers change with them, and
    // the list goes to its end.
    for (Line& line : lines) BreakIntoRows(line);
    Scroll(CountRows());
}

// At blanks, and within words that are longer than a row.
void ChatTextList::BreakIntoRows(Line& line) const {
    line.rows.clear();
    for (const std::wstring& paragraph : StringUtil::Split(StringUtil::Replace(line.text, L"\t", L"    "), L'\n'))
        for (std::wstring rest = paragraph; !rest.empty();) {
            // At least one character is taken, or a very narrow window would make this loop
            // endless.
            size_t length = std::max<size_t>(text.CountFitting(rest), 1);
            // With 10 characters fitting, a blank at 7 ends the row there, but one at 4 is not
            // beyond half, so the word is cut at 10 rather than leaving the row mostly empty.
            if (size_t blank = rest.rfind(L' ', length);
                length < rest.size() && blank != rest.npos && blank > length / 2)
                length = blank + 1;
            TrimRight(line.rows.emplace_back(rest, 0, length)); // the blank at a break may lie beyond the edge
            rest.erase(0, length);
        }
}

int ChatTextList::CountRows() const {
    int count = 0;
    for (const Line& line : lines) count += int(line.rows.size());
    return count;
}

void ChatTextList::AddLine(const ChatLine& line) {
    if (line.text.empty()) return;
    // Must be asked before the new line counts: with 30 rows and 10 on a page, position 20 is the
    // end, and the list then follows.
    bool follows = firstRow >= CountRows() - pageRows;
    // The line that was newest until now gets its delay, counted from when the one before it goes:
    // 3 seconds left there and two rows here make 3 + 10.2 = 13.2.
    if (size_t count = lines.size())
        lines.back().fadeDelay = (count > 1 ? std::max(lines[count - 2].fadeDelay, 0.f) : 0) +
                                 float(lines.back().rows.size()) * SecondsPerRow;
    BreakIntoRows(lines.emplace_back(Line{line, GetColor(line)}));
    if (lines.size() > MostLines) {
        // The rows of the dropped line are taken off the position, so a player who has scrolled up
        // keeps the same words before him. Scroll raises a negative result to 0.
        firstRow -= int(lines.front().rows.size());
        lines.pop_front();
    }
    Scroll(follows ? CountRows() : firstRow);
}

void ChatTextList::Clear() {
    lines.clear();
    Scroll(0);
}

void ChatTextList::Scroll(int toRow) {
    int count = CountRows();
    // Callers may pass any row: CountRows() simply means the end, and a list shorter than a page
    // stays at 0.
    firstRow = std::clamp(toRow, 0, std::max(count - pageRows, 0));
    scrolling = true;
    scrollBar.SetProperty(L"DocumentSize", std::to_wstring(count));
    scrollBar.SetProperty(L"PageSize", std::to_wstring(pageRows));
    scrollBar.SetValue(firstRow);
    scrolling = false;
    scrollBar.SetVisible(!fading && count > pageRows);
    ShowRows();
}

void ChatTextList::ShowRows() {
    lineOfRow.clear();
    int index = 0;
    for (const Line& line : lines)
        for (const std::wstring& words : line.rows) {
            if (index++ < firstRow || int(lineOfRow.size()) == pageRows) continue;
            View row = rows[lineOfRow.size()];
            row.SetText(words);
            row.SetColor(line.color);
            // Full until the delay reaches 0, then gone within a third of a second: -1/6 gives 0.5
            // and -1/3 gives 0. The newest line stays.
            row.SetAlpha(fading && &line != &lines.back() ? std::clamp(1 + 3 * line.fadeDelay, 0.f, 1.f) : 1);
            lineOfRow.push_back(&line);
        }
    for (size_t i = lineOfRow.size(); i < rows.size(); ++i) rows[i].SetText({});
}

void ChatTextList::SetFadeMode(bool on) {
    fading = on;
    GetRoot().SetProperty(L"MousePassThroughEnabled", on ? L"true" : L"false");
    // Counts rows from the top of the view, so upper lines go first: a line that ends with the
    // second visible row gets 10 + 2 * 5.1 = 20.2 seconds.
    int row = -firstRow;
    for (Line& line : lines) line.fadeDelay = 10 + float(row += int(line.rows.size())) * SecondsPerRow;
    Scroll(on ? CountRows() : firstRow);
}

void ChatTextList::Update(float seconds) {
    if (!fading) return;
    // Time runs on while the list is hidden; only the drawing is skipped.
    for (Line& line : lines) line.fadeDelay -= seconds;
    if (IsVisible()) ShowRows();
}

void ChatTextList::OpenTalk(size_t visibleRow) const {
    // Nothing happens below the last filled row, or on a line that names no whisperer.
    if (visibleRow < lineOfRow.size() && !lineOfRow[visibleRow]->whisperer.empty())
        GetMessenger().OpenChat(lineOfRow[visibleRow]->whisperer);
}

std::vector<std::wstring> ChatTextList::GetVisibleRows() const {
    std::vector<std::wstring> visible;
    // Rows that have faded out still hold their text, so the alpha is checked too.
    for (View row : rows)
        if (!row.GetText().empty() && row.GetAlpha() > 0) visible.push_back(row.GetText());
    return visible;
}

}
