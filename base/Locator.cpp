#include "base/Locator.h"

#include "base/Log.h"

namespace Kesk {

Locator::Locator(std::wstring_view path) : text(path.substr(0, 511)) { StringUtil::Replace(text, L'\\', L'/'); }

Locator::Locator(std::wstring_view path, const Locator& base) {
    std::wstring prefix;
    if (path.starts_with(L'|')) prefix = base.GetFilePath();
    else if (path.starts_with(L'/') || path.starts_with(L'\\')) prefix = base.GetDirectory();
    *this = Locator(prefix + std::wstring(path));
    prefixLength = std::min(prefix.size(), text.size());
}

std::wstring Locator::GetFilePath() const {
    size_t begin = text.find_first_not_of(L'|');
    return begin == text.npos ? L"" : text.substr(begin, text.find(L'|', begin) - begin);
}

std::wstring Locator::GetInnerPath() const {
    size_t bar = text.find(L'|', text.find_first_not_of(L'|'));
    return bar == text.npos ? L"" : text.substr(bar + 1);
}

std::wstring Locator::GetDirectory() const {
    size_t slash = text.rfind(L'/');
    return slash == text.npos ? L"" : text.substr(0, slash);
}

static std::wstring BehindSlash(const std::wstring& path) { return path.substr(path.rfind(L'/') + 1); }

// Where the extension begins, or the end.
static size_t ExtensionOf(const std::wstring& path) {
    size_t dot = path.rfind(L'.'), slash = path.rfind(L'/');
    return dot == path.npos || (slash != path.npos && dot < slash) ? path.size() : dot;
}

std::wstring Locator::GetFileName() const { return BehindSlash(GetFilePath()); }

std::wstring Locator::GetFilePathNoExtension() const {
    std::wstring path = GetFilePath();
    return path.substr(0, ExtensionOf(path));
}

std::wstring Locator::GetFilenameNoExtension() const {
    std::wstring path = GetFilePathNoExtension(), name = BehindSlash(path);
    Log(Level::Info, L"%s --- %s", path, name);
    return name;
}

std::wstring Locator::GetExtension() const {
    std::wstring path = GetFilePath();
    return path.substr(ExtensionOf(path));
}

}
