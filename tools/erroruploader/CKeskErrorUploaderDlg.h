/*
 * Declares the crash reporter's window, which owns the report it sends and is also the listener
 * that the report tells of its progress.
 */
#pragma once

#include "tools/dialogs/Dialogs.h"
#include "tools/erroruploader/report/ErrorReportSystem.h"

#include <FL/Fl_Double_Window.H>

#include <memory>

class Fl_Text_Buffer;

namespace Kesk::ErrorUploader {

// Asks the player, and shows how his report fares. Nothing leaves before he presses Send.
class CKeskErrorUploaderDlg : public Fl_Double_Window, ErrorReportSystem::IEventListener {
public:
    explicit CKeskErrorUploaderDlg(ErrorReportLib::Info::ErrorReportInfo info);
    ~CKeskErrorUploaderDlg() override;

private:
    void Send();
    void SetStatus(const wchar_t* name);
    void ErrorReportState(ErrorReportSystem::State state) override;
    void ErrorComment(const std::wstring& text) override;
    bool GoesOn() override;

    ErrorReportSystem report;
    const Dialogs::Font font;
    // The display only points to this buffer, so the destructor deletes the widgets before the
    // members go.
    const std::unique_ptr<Fl_Text_Buffer> comment;
    Fl_Widget *status, *send, *cancel, *ok;
};

}
