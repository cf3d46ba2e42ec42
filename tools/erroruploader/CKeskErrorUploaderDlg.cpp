/*
 * Builds the crash reporter's window and drives a report from it. Pressing Send runs the whole
 * report inside the button's callback, so the event loop of RunModal stands still meanwhile. The
 * report calls back with its states and with GoesOn, and both let the toolkit handle events, which
 * keeps the window painted and able to close. A finished report or an exception replaces Send and
 * Cancel with Ok, while a failed one makes Send ready again.
 */
#include "tools/erroruploader/CKeskErrorUploaderDlg.h"

#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"

#include <FL/Fl_Box.H>
#include <FL/Fl_Button.H>
#include <FL/Fl_Text_Display.H>

namespace Kesk::ErrorUploader {

using namespace Dialogs;

// In pixels 362 by 260, as the integer divisions of At9Points drop the fractions.
constexpr Area Size = At9Points({0, 0, 207, 149});
// In the order of ErrorReportSystem::State, which indexes it. Each text becomes part of a locale
// key.
constexpr const wchar_t* StateTexts[] = {L"ReportTrying", L"ReportFailed", L"ReportSuccesss", L"UploadingFile",
    L"UploadFailed", L"UploadSuccesss", L"ReportCancel", L"UploadCancel", L"Complete", L"Failed"};

static std::wstring GetFace() { return Setting(L"Locale", L"defaultFont", L"NanumBarunGothic"); }

// The report gets the dialog as its listener before the dialog is complete. That works because the
// constructor of ErrorReportSystem only keeps the reference and calls nothing on it.
CKeskErrorUploaderDlg::CKeskErrorUploaderDlg(ErrorReportLib::Info::ErrorReportInfo info)
    : Fl_Double_Window(Size.width, Size.height, "Mirvo Error Reporter"), report(std::move(info), *this),
      font(GetFace(), 13, false), comment(std::make_unique<Fl_Text_Buffer>()) {
    ChooseLook(GetFace());
    status = &Add<Fl_Box>(At9Points({7, 7, 193, 31}));
    status->align(FL_ALIGN_INSIDE | FL_ALIGN_TOP_LEFT | FL_ALIGN_WRAP);
    SetStatus(L"Main");

    auto& display = Add<Fl_Text_Display>(At9Points({7, 42, 193, 77}));
    display.buffer(comment.get());
    display.box(FL_DOWN_BOX);
    display.color(color());
    display.wrap_mode(Fl_Text_Display::WRAP_AT_BOUNDS, 0);
    display.clear_visible_focus();

    auto addButton = [&](int left, const wchar_t* name, std::function<void()> action) {
        auto& button = Add<Fl_Button>(At9Points({left, 129, 50, 13}));
        SetControlText(button, Format(L"$Tool.ErrorReporter.ObjectLabel.%sButton$", name), font);
        button.color(FL_WHITE);
        OnUse(button, std::move(action));
        return &button;
    };
    send = addButton(52, L"Send", [this] { Send(); });
    cancel = addButton(104, L"Cancel", [this] { hide(); });
    // Covers units 78 to 128 and so overlaps both other buttons. It must stay hidden while they
    // are shown.
    ok = addButton(78, L"Ok", [this] { hide(); });
    ok->hide();
}

CKeskErrorUploaderDlg::~CKeskErrorUploaderDlg() { clear(); } // the display goes before its text

void CKeskErrorUploaderDlg::Send() {
    // Events are handled during the report, so an active button could start a second one inside
    // the first.
    send->deactivate();
    Fl::focus(this);   // not "Cancel", which a second Enter would press
    comment->text(""); // of the try before
    try {
        if (!report.Report()) {
            // The player closed the window during the report, so there is nothing left to enable.
            if (!shown()) return;
            send->activate(); // the player may try again
            send->take_focus();
            return;
        }
    } catch (const Exception& error) {
        Log(Level::Error, L"Read Dump File Failed %s", error.What());
        // The crash's files were read once, when the dialog was made, so an unreadable dump would
        // fail again. The code goes on to Ok instead of offering Send.
        SetStatus(L"Failed");
    }
    send->hide();
    cancel->hide();
    ok->show();
    ok->take_focus();
}

void CKeskErrorUploaderDlg::SetStatus(const wchar_t* name) {
    SetControlText(*status, Format(L"$Tool.ErrorReporter.Message.%s$", name), font);
    redraw();
}

void CKeskErrorUploaderDlg::ErrorReportState(ErrorReportSystem::State state) {
    // The states start at 1: UploadingFile is 4, which gives index 3.
    SetStatus(StateTexts[state - ErrorReportSystem::ReportTrying]);
    Log(Level::Info, L"Changed ErrorReportState : %d", state);
    // Draws the new text now, since the report keeps the event loop waiting.
    Fl::check();
}

void CKeskErrorUploaderDlg::ErrorComment(const std::wstring& text) {
    if (text.empty()) Log(Level::Info, L"Have not Comment");
    else Log(Level::Info, L"ErrorComment : %s", text);
    std::wstring shown = text.empty() ? Locale::LocalizeText(L"$Tool.ErrorReporter.Message.NoComment$") : text;
    comment->text(StringUtil::ToUtf8(StringUtil::Replace(shown, L"\r", L"")).c_str());
}

bool CKeskErrorUploaderDlg::GoesOn() {
    // Pending events come first, so that a click that closes the window counts in this very
    // answer.
    Fl::check();
    return shown();
}

}
