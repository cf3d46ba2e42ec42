/*
 * A window whose fields work on its own KeyTable, which is written when Apply calls OnOK and not
 * before.
 */
#pragma once

#include "tools/options/values/KeyTable.h"
#include "tools/options/windows/Frame.h"

namespace Kesk::Options {

// Where the player gives commands their keys.
class CKeyBoardDlg : public Frame {
public:
    explicit CKeyBoardDlg(const std::wstring& keyOptionsFile);

private:
    void OnDefault() override;
    void OnOK() override { table.Save(); }
    void BuildRows(const ScrollPage& page);

    KeyTable table;
};

}
