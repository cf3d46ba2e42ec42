#include "displaydata/DHtmlPopup.h"

#include "base/Log.h"
#include "base/Process.h"
#include "runtime/config/Config.h"

using namespace Kesk;

bool DHtmlPopup::OpenHTMLPopup(const std::string& address) {
    if (address.starts_with("http://") || address.starts_with("https://"))
        return StartProgram(Setting(L"web", L"browser", L"/usr/bin/xdg-open"), {address});
    Log(Level::Warning, L"no web address: %s", StringUtil::FromUtf8(address));
    return false;
}
