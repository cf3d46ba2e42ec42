#pragma once

#include "displaydata/TutorialRecords.h"
#include "gui/core/Dialog.h"
#include "gui/drawing/FlashBase.h"

// What a lesson puts on the screen. Its owner asks each frame how it stands, so nothing ends inside its own event.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A balloon or a box with a text, which fades in and out and may time out.
class TutorialPopup : public Dialog {
public:
    using Info = MirvoBase::Info::ToolTipInfo;

    // Null, with a log line, for a type that there isn't.
    static std::unique_ptr<TutorialPopup> CreateTooltipDlg(const Info& info, View parent);
    static std::unique_ptr<TutorialPopup> CreateTutorialMsgBox(const Info& info, View parent);

    TutorialPopup(const std::wstring& layout, const Info& info, View parent);
    void Update(float seconds);

    // The record's position counts from there; without a base it is out of sight.
    void SetPosition(std::optional<Math::Vector2> base);

    // As by one of its buttons; false when it has none, or isn't ready for them.
    bool Answer(bool skip);

    void Close();
    bool IsClosed() const { return !GetRoot() || (closing && alpha <= 0); }

    bool skipped = false;

private:
    const Info info;
    float alpha, elapsed = 0;
    bool closing = false, hasButtons = false;
};

// A small movie, played once or, with a show time of -1, for ever.
class TutorialFlash : public Dialog {
public:
    using Info = MirvoBase::Info::FlashInfo;

    TutorialFlash(const Info& info, View parent);
    void Update();
    void SetPosition(std::optional<Math::Vector2> base);
    bool HasEnded() const { return info.ShowTime != -1 && !movie.IsPlaying(); }

private:
    const Info info;
    FlashBase movie;
};

}
